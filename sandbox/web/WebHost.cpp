#include "sandbox/web/WebHost.h"

#include "platform/formats/Archive.h"

#include <algorithm>
#include <regex>
#include <sstream>

namespace sandbox::web {

namespace {

constexpr int PIECES_A_SECOND = 20; // Of a slow answer.
constexpr const char* PROBE_TEXT = "The way to the static server is open.\n";

std::string escaped(const std::string& text) {
    std::string result;
    for (const char c : text) {
        if (c == '&')
            result += "&amp;";
        else if (c == '<')
            result += "&lt;";
        else
            result += c;
    }
    return result;
}

/// A phone with compressed textures asks for "atlas.etc2.atf" and "fire.etc2.zip".
std::optional<std::string> plainName(const std::string& path) {
    // Only its end: the library's matcher runs out of stack on very long texts.
    static const std::regex COMPRESSED("\\.(etc1|etc2|pvrtc|dxt)\\.(atf|zip)$");
    std::smatch parts;
    if (!std::regex_search(path, parts, COMPRESSED))
        return std::nullopt;
    return parts.prefix().str() + (parts[2] == "atf" ? ".png" : ".zip");
}

std::string compressedName(const std::string& path, const std::string& format) {
    static const std::regex ATLAS("atlas\\.png$"), ARCHIVE("\\.zip$");
    return std::regex_replace(
        std::regex_replace(path, ATLAS, "atlas." + format + ".atf"), ARCHIVE, "." + format + ".zip");
}

std::string damaged(std::string bytes) {
    for (size_t i = 0; i < bytes.size(); i += 1 + bytes.size() / 7)
        bytes[i] = char(~bytes[i]);
    return bytes;
}

} // namespace

WebHost::WebHost(const Options& options)
    : _files(options.staticFolder), _compressedFiles(options.compressedFolder),
      _dictionaries(options.dictionaryFolder) {
    _files.put(std::string(PROBE.substr(STATIC.size())), PROBE_TEXT);
    listen(options.port);
}

void WebHost::listen(int port) {
    _server = platform::create<platform::HttpServer>(
        port, platform::HttpServer::Handler([this](const auto& exchange) { handle(exchange); }));
}

void WebHost::close() {
    _deliveries.clear();
    _server->dispose();
}

void WebHost::open() {
    if (_server->isDisposed())
        listen(port());
}

void WebHost::handle(const std::shared_ptr<platform::HttpExchange>& exchange) {
    // Addresses are put together from a base and a path, each perhaps with its slash.
    std::string path = exchange->path;
    const auto rest = std::ranges::unique(path, [](char one, char next) { return one == '/' && next == '/'; });
    path.erase(rest.begin(), rest.end());
    const Request request{exchange->method, std::move(path), exchange->fields};
    _requests.push_back(request);

    Answer answer = this->answer(request);
    const bool isUsual = std::ranges::none_of(
        _troubles, [&](const auto& each) { return each.second.times != 0 && request.path.starts_with(each.first); });
    Trouble trouble = takeTrouble(request.path);
    if (request.path != CONTROL)
        trouble.delayMilliseconds += _chances.nextDelay();
    if (trouble.instead)
        answer = {*trouble.instead, "text/html"};
    if (trouble.status)
        answer = {"Trouble on request.\n", "text/plain", trouble.status};
    if (trouble.isDamaged)
        answer.body = damaged(std::move(answer.body));
    if (trouble.length)
        answer.body.resize(*trouble.length, '#');
    if (request.path != CONTROL && _chances.isNextLost())
        trouble.cutAfter = answer.body.size() / 2;

    const auto delivery = _deliveries.insert(_deliveries.end(), {exchange, std::move(answer), trouble, isUsual});
    if (trouble.isSilent)
        return;
    if (trouble.delayMilliseconds > 0)
        deliverLater(delivery, trouble.delayMilliseconds);
    else
        deliver(delivery);
}

void WebHost::deliverLater(std::list<Delivery>::iterator delivery, int milliseconds) {
    auto& loop = platform::Loop::current();
    delivery->timer = loop.at(loop.now() + milliseconds, [this, delivery] { deliver(delivery); });
}

void WebHost::deliver(std::list<Delivery>::iterator delivery) {
    auto& [exchange, answer, trouble, isUsual, sent, timer] = *delivery;
    const std::string_view body = answer.body;
    const size_t end = std::min(body.size(), trouble.cutAfter.value_or(body.size()));
    const size_t piece = trouble.bytesPerSecond ? size_t(std::max(1, trouble.bytesPerSecond / PIECES_A_SECOND)) : end;
    if (sent == 0)
        exchange->begin(answer.status, body.size(), answer.type);
    exchange->write(body.substr(sent, std::min(piece, end - sent)));
    sent += std::min(piece, end - sent);
    if (sent < end)
        deliverLater(delivery, int(1000 * piece / size_t(trouble.bytesPerSecond)));
    else
        _deliveries.erase(delivery);
}

WebHost::Answer WebHost::notFound(const std::string& path) {
    return {"Nothing here: " + path + "\n", "text/plain", 404};
}

WebHost::Answer WebHost::answer(const Request& request) {
    const std::string& path = request.path;
    const auto restAfter = [&path](std::string_view beginning) { return path.substr(beginning.size()); };
    if (path.starts_with(CONFIGURATION))
        return configuration();
    if (path == MAINTENANCE)
        return {std::to_string(_settings.secondsToStartup), "text/plain"};
    if (path == RECEIPTS)
        return {_judge ? _judge(request.fields) : "success", "text/plain"};
    if (path == ADVERTS) {
        if (_advertsListener)
            _advertsListener(request.fields);
        return {"counted", "text/plain"};
    }
    if (path.starts_with(PUBLIC_SITE))
        return {"<html><body>A public page: the internet is there.</body></html>\n", "text/html"};
    if (path == CONTROL)
        return control(request.fields);
    if (path == SUPPORT)
        return supportDesk(request.fields);
    if (path.starts_with(STATIC))
        return staticFile(restAfter(STATIC), request.fields);
    if (path.starts_with(DICTIONARIES)) {
        if (auto bytes = _dictionaries.read(restAfter(DICTIONARIES)))
            return {std::move(*bytes)};
    }
    return notFound(path);
}

WebHost::Answer WebHost::configuration() {
    const std::string host = _server->address();
    const auto element = [](const char* name, const std::string& text) {
        return std::string("<") + name + ">" + escaped(text) + "</" + name + ">";
    };
    const std::string manifest = std::string(MANIFEST.substr(STATIC.size())) +
                                 "{atf}.zip?v=" + StaticFiles::versionOf(manifestText() + _compressedFiles.manifest());
    return {"<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<config>\n" + element("locale", _settings.locale) +
                "\n<urls>" + element("internetTest", std::string(PROBE.substr(STATIC.size()))) + element("tips", "") +
                element("texts", "") + element("kayako", host + std::string(SUPPORT) + "?") +
                element("manifest", manifest) + "</urls>\n<application>" + element("type", "mobile") +
                element("main", "") + element("dataProvider", "") + element("version", _settings.clientVersion) +
                "</application>\n<content>" + element("static", host + "/static") +
                element("client", host + "/static") + element("dic", host + "/dictionaries") + "</content>\n<server>" +
                element("host", _settings.gameHost) + element("port", std::to_string(_settings.gamePort)) +
                "</server>\n</config>\n",
        "text/xml"};
}

std::string WebHost::manifestText(const std::string& format) {
    std::string text = _files.manifest();
    if (!format.empty()) {
        std::map<std::string, std::string> compressed; // Path to the rest of its line.
        const auto eachLine = [](const std::string& lines, auto handle) {
            std::istringstream in(lines);
            for (std::string path, rest; std::getline(in, path, '|') && std::getline(in, rest);)
                handle(path, rest);
        };
        eachLine(_compressedFiles.manifest(), [&](const auto& path, const auto& rest) { compressed[path] = rest; });
        std::string renamed;
        eachLine(text, [&](const std::string& path, const std::string& rest) {
            const std::string name = compressedName(path, format);
            const auto known = compressed.find(name);
            renamed += name + '|' + (known == compressed.end() ? rest : known->second) + '\n';
        });
        text = std::move(renamed);
    }
    return _edit ? _edit(text) : text;
}

WebHost::Answer WebHost::staticFile(const std::string& path, const Fields& fields) {
    if (path.starts_with(MANIFEST.substr(STATIC.size()))) {
        const std::string format = path.substr(MANIFEST.size() - STATIC.size());
        const bool isPlain = fields.contains("textures");
        return {platform::writeZip({{"manifest.txt", manifestText(isPlain ? "" : format.substr(0, format.find('.')))}}),
            "application/zip"};
    }
    auto bytes = _files.read(path);
    if (const auto plain = bytes ? std::nullopt : plainName(path)) {
        bytes = _compressedFiles.read(path);
        if (!bytes) // Nobody has compressed them here, and their content tells what they are.
            bytes = _files.read(*plain);
    }
    return bytes ? Answer{std::move(*bytes)} : notFound(path);
}

WebHost::Answer WebHost::supportDesk(const Fields& fields) {
    const auto valueOf = [&fields](const char* name) {
        const auto field = fields.find(name);
        return field == fields.end() ? std::string() : field->second;
    };
    if (valueOf("action") != "getTicketTypes")
        return {"accepted", "text/plain"};
    const bool isRussian = valueOf("lang") == "ru";
    return {isRussian ? R"({"1":"Ошибка в игре","2":"Платежи","3":"Вопрос","4":"Предложение"})"
                      : R"({"1":"A fault in the game","2":"Payments","3":"A question","4":"A suggestion"})",
        "application/json"};
}

WebHost::Answer WebHost::control(const Fields& fields) {
    const auto number = [&fields](const char* name, int otherwise = 0) {
        const auto field = fields.find(name);
        return field == fields.end() ? otherwise : std::atoi(field->second.c_str());
    };
    const auto size = [&](const char* name) {
        return fields.contains(name) ? std::optional(size_t(std::max(0, number(name)))) : std::nullopt;
    };
    if (fields.contains("over")) {
        behave();
        _settings.secondsToStartup = -1;
        _settings.clientVersion = "*.*.*";
        setLine({});
    }
    _settings.secondsToStartup = number("maintenance", _settings.secondsToStartup);
    if (fields.contains("version"))
        _settings.clientVersion = fields.at("version");
    if (fields.contains("path")) {
        Trouble trouble{.times = number("times", Trouble::ALWAYS),
            .delayMilliseconds = number("delay"),
            .bytesPerSecond = number("rate"),
            .status = number("status"),
            .length = size("length"),
            .cutAfter = size("cut"),
            .isDamaged = fields.contains("damaged"),
            .isSilent = fields.contains("silent")};
        if (fields.contains("instead"))
            trouble.instead = fields.at("instead");
        misbehave(fields.at("path"), trouble);
    }
    if (const auto line = fields.find("line"); line != fields.end())
        if (const auto quality = LineQuality::all().find(line->second); quality != LineQuality::all().end())
            setLine(quality->second);
    if (_furtherControl)
        _furtherControl(fields);
    return {"over            all is well again\n"
            "maintenance=S   seconds until the servers start, -1: they run\n"
            "version=1.2.3   the oldest client that may play, *.*.*: any\n"
            "line=mobile     how far away this machine is from now on: near, home, mobile, tram\n"
            "path=/static/   requests that begin so go wrong, by these, which go together:\n"
            "  status=503  silent  damaged  delay=MS  rate=BYTES  cut=BYTES  length=BYTES  instead=TEXT  times=N\n" +
                _furtherHelp,
        "text/plain"};
}

Trouble WebHost::takeTrouble(const std::string& path) {
    for (size_t i = _troubles.size(); i-- > 0;) {
        auto& [pathBeginning, trouble] = _troubles[i];
        if (!path.starts_with(pathBeginning) || trouble.times == 0)
            continue;
        if (trouble.times > 0)
            --trouble.times;
        return trouble;
    }
    return {};
}

std::map<std::string, std::string, std::less<>> WebHost::descriptor() const {
    return {{"webHost", address()}, {"publicSite", address() + std::string(PUBLIC_SITE)}};
}

void WebHost::setFurtherControl(std::string help, std::function<void(const Fields&)> control) {
    _furtherHelp = std::move(help);
    _furtherControl = std::move(control);
}

void WebHost::behave() {
    _troubles.clear();
    _deliveries.clear();
}

std::vector<WebHost::Request> WebHost::requests(std::string_view pathBeginning) const {
    std::vector<Request> found;
    std::ranges::copy_if(_requests, std::back_inserter(found),
        [&](const Request& request) { return request.path.starts_with(pathBeginning); });
    return found;
}

std::vector<std::string> WebHost::pathsUnderWay() const {
    std::vector<std::string> paths;
    for (const auto& delivery : _deliveries)
        if (delivery.isUsual)
            paths.push_back(delivery.exchange->path);
    return paths;
}

} // namespace sandbox::web
