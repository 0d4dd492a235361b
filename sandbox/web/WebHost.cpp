#include "sandbox/web/WebHost.h"

#include "platform/HttpServer.h"
#include "platform/Loop.h"
#include "platform/formats/Archive.h"
#include "sandbox/web/StaticFiles.h"

#include <algorithm>
#include <list>
#include <regex>
#include <sstream>

namespace sandbox::web {

using platform::HttpExchange;
using platform::Loop;

namespace {

constexpr int PIECES_A_SECOND = 20; // Of a slow answer.
constexpr const char* PROBE_TEXT = "The way to the static server is open.\n";

struct Answer {
    std::string body;
    std::string type = "application/octet-stream";
    int status = 200;
};

Answer notFound(const std::string& path) {
    return {"Nothing here: " + path + "\n", "text/plain", 404};
}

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
    static const std::regex COMPRESSED("^(.*)\\.(etc1|etc2|pvrtc|dxt)\\.(atf|zip)$");
    std::smatch parts;
    if (!std::regex_match(path, parts, COMPRESSED))
        return std::nullopt;
    return parts[1].str() + (parts[3] == "atf" ? ".png" : ".zip");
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

struct WebHost::Site {
    /// An answer that takes its time. Given up, it breaks off.
    struct Delivery {
        std::shared_ptr<HttpExchange> exchange;
        Answer answer;
        Trouble trouble;
        bool isUsual; ///< Only the line delays it.
        size_t sent = 0;
        Loop::Registration timer{};
    };

    explicit Site(const Options& options)
        : files(options.staticFolder), compressedFiles(options.compressedFolder),
          dictionaries(options.dictionaryFolder) {
        files.put(std::string(PROBE.substr(STATIC.size())), PROBE_TEXT);
    }

    void open(int port) {
        server = platform::create<platform::HttpServer>(
            port, platform::HttpServer::Handler([this](const auto& exchange) { handle(exchange); }));
    }
    void close() {
        deliveries.clear();
        server->dispose();
    }

    void handle(const std::shared_ptr<HttpExchange>& exchange);
    Answer answer(const Request& request);
    Answer configuration();
    Answer staticFile(const std::string& path, const Fields& fields);
    Answer supportDesk(const Fields& fields) const;
    Answer control(const Fields& fields);
    std::string manifestText(const std::string& format = {});

    Trouble takeTrouble(const std::string& path);
    void deliverLater(std::list<Delivery>::iterator delivery, int milliseconds);
    void deliver(std::list<Delivery>::iterator delivery);

    std::shared_ptr<platform::HttpServer> server;
    StaticFiles files;
    StaticFiles compressedFiles; ///< Under the names by which phones ask for them.
    StaticFiles dictionaries;
    Settings settings;
    std::function<std::string(std::string)> edit;
    std::function<std::string(const Fields&)> judge;
    std::function<void(const Fields&)> advertsListener;
    std::string furtherHelp;
    std::function<void(const Fields&)> furtherControl;
    std::vector<std::pair<std::string, Trouble>> troubles;
    std::vector<Request> requests;
    std::list<Delivery> deliveries;
    LineChances chances;
};

void WebHost::Site::handle(const std::shared_ptr<HttpExchange>& exchange) {
    // Addresses are put together from a base and a path, each perhaps with its slash.
    static const std::regex SLASHES("//+");
    const Request request{exchange->method, std::regex_replace(exchange->path, SLASHES, "/"), exchange->fields};
    requests.push_back(request);

    Answer answer = this->answer(request);
    const bool isUsual = std::ranges::none_of(
        troubles, [&](const auto& each) { return each.second.times != 0 && request.path.starts_with(each.first); });
    Trouble trouble = takeTrouble(request.path);
    if (request.path != CONTROL)
        trouble.delayMilliseconds += chances.nextDelay();
    if (trouble.instead)
        answer = {*trouble.instead, "text/html"};
    if (trouble.status)
        answer = {"Trouble on request.\n", "text/plain", trouble.status};
    if (trouble.isDamaged)
        answer.body = damaged(std::move(answer.body));
    if (trouble.length)
        answer.body.resize(*trouble.length, '#');
    if (request.path != CONTROL && chances.isNextLost())
        trouble.cutAfter = answer.body.size() / 2;

    const auto delivery = deliveries.insert(deliveries.end(), {exchange, std::move(answer), trouble, isUsual});
    if (trouble.isSilent)
        return;
    if (trouble.delayMilliseconds > 0)
        deliverLater(delivery, trouble.delayMilliseconds);
    else
        deliver(delivery);
}

void WebHost::Site::deliverLater(std::list<Delivery>::iterator delivery, int milliseconds) {
    Loop& loop = Loop::current();
    delivery->timer = loop.at(loop.now() + milliseconds, [this, delivery] { deliver(delivery); });
}

void WebHost::Site::deliver(std::list<Delivery>::iterator delivery) {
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
        deliveries.erase(delivery);
}

Answer WebHost::Site::answer(const Request& request) {
    const std::string& path = request.path;
    const auto restAfter = [&path](std::string_view beginning) { return path.substr(beginning.size()); };
    if (path.starts_with(CONFIGURATION))
        return configuration();
    if (path == MAINTENANCE)
        return {std::to_string(settings.secondsToStartup), "text/plain"};
    if (path == RECEIPTS)
        return {judge ? judge(request.fields) : "success", "text/plain"};
    if (path == ADVERTS) {
        if (advertsListener)
            advertsListener(request.fields);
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
        if (auto bytes = dictionaries.read(restAfter(DICTIONARIES)))
            return {std::move(*bytes)};
    }
    return notFound(path);
}

Answer WebHost::Site::configuration() {
    const std::string host = server->address();
    const auto element = [](const char* name, const std::string& text) {
        return std::string("<") + name + ">" + escaped(text) + "</" + name + ">";
    };
    const std::string manifest = std::string(MANIFEST.substr(STATIC.size())) +
                                 "{atf}.zip?v=" + StaticFiles::versionOf(manifestText() + compressedFiles.manifest());
    return {"<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<config>\n" + element("locale", settings.locale) + "\n<urls>" +
                element("internetTest", std::string(PROBE.substr(STATIC.size()))) + element("tips", "") +
                element("texts", "") + element("kayako", host + std::string(SUPPORT) + "?") +
                element("manifest", manifest) + "</urls>\n<application>" + element("type", "mobile") +
                element("main", "") + element("dataProvider", "") + element("version", settings.clientVersion) +
                "</application>\n<content>" + element("static", host + "/static") +
                element("client", host + "/static") + element("dic", host + "/dictionaries") + "</content>\n<server>" +
                element("host", settings.gameHost) + element("port", std::to_string(settings.gamePort)) +
                "</server>\n</config>\n",
        "text/xml"};
}

/// For a format: each file under the name by which its phones ask for it.
std::string WebHost::Site::manifestText(const std::string& format) {
    std::string text = files.manifest();
    if (!format.empty()) {
        std::map<std::string, std::string> compressed; // Path to the rest of its line.
        const auto eachLine = [](const std::string& lines, auto handle) {
            std::istringstream in(lines);
            for (std::string path, rest; std::getline(in, path, '|') && std::getline(in, rest);)
                handle(path, rest);
        };
        eachLine(compressedFiles.manifest(), [&](const auto& path, const auto& rest) { compressed[path] = rest; });
        std::string renamed;
        eachLine(text, [&](const std::string& path, const std::string& rest) {
            const std::string name = compressedName(path, format);
            const auto known = compressed.find(name);
            renamed += name + '|' + (known == compressed.end() ? rest : known->second) + '\n';
        });
        text = std::move(renamed);
    }
    return edit ? edit(text) : text;
}

Answer WebHost::Site::staticFile(const std::string& path, const Fields& fields) {
    if (path.starts_with(MANIFEST.substr(STATIC.size()))) {
        const std::string format = path.substr(MANIFEST.size() - STATIC.size());
        const bool isPlain = fields.contains("textures");
        return {platform::writeZip({{"manifest.txt", manifestText(isPlain ? "" : format.substr(0, format.find('.')))}}),
            "application/zip"};
    }
    auto bytes = files.read(path);
    if (const auto plain = bytes ? std::nullopt : plainName(path)) {
        bytes = compressedFiles.read(path);
        if (!bytes) // Nobody has compressed them here, and their content tells what they are.
            bytes = files.read(*plain);
    }
    return bytes ? Answer{std::move(*bytes)} : notFound(path);
}

Answer WebHost::Site::supportDesk(const Fields& fields) const {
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

Answer WebHost::Site::control(const Fields& fields) {
    const auto number = [&fields](const char* name, int otherwise = 0) {
        const auto field = fields.find(name);
        return field == fields.end() ? otherwise : std::atoi(field->second.c_str());
    };
    const auto size = [&](const char* name) {
        return fields.contains(name) ? std::optional(size_t(std::max(0, number(name)))) : std::nullopt;
    };
    if (fields.contains("over")) {
        troubles.clear();
        deliveries.clear();
        settings.secondsToStartup = -1;
        settings.clientVersion = "*.*.*";
        chances = LineChances();
    }
    settings.secondsToStartup = number("maintenance", settings.secondsToStartup);
    if (fields.contains("version"))
        settings.clientVersion = fields.at("version");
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
        troubles.emplace_back(fields.at("path"), trouble);
    }
    if (const auto line = fields.find("line"); line != fields.end())
        if (const auto quality = LineQuality::all().find(line->second); quality != LineQuality::all().end())
            chances = LineChances(quality->second);
    if (furtherControl)
        furtherControl(fields);
    return {"over            all is well again\n"
            "maintenance=S   seconds until the servers start, -1: they run\n"
            "version=1.2.3   the oldest client that may play, *.*.*: any\n"
            "line=mobile     how far away this machine is from now on: near, home, mobile, tram\n"
            "path=/static/   requests that begin so go wrong, by these, which go together:\n"
            "  status=503  silent  damaged  delay=MS  rate=BYTES  cut=BYTES  length=BYTES  instead=TEXT  times=N\n" +
                furtherHelp,
        "text/plain"};
}

Trouble WebHost::Site::takeTrouble(const std::string& path) {
    for (size_t i = troubles.size(); i-- > 0;) {
        auto& [pathBeginning, trouble] = troubles[i];
        if (!path.starts_with(pathBeginning) || trouble.times == 0)
            continue;
        if (trouble.times > 0)
            --trouble.times;
        return trouble;
    }
    return {};
}

WebHost::WebHost(Options options) : _site(std::make_unique<Site>(options)) {
    _site->open(options.port);
}

WebHost::~WebHost() {
    _site->close();
}

int WebHost::port() const {
    return _site->server->port();
}

std::string WebHost::address() const {
    return _site->server->address();
}

std::map<std::string, std::string, std::less<>> WebHost::descriptor() const {
    return {{"webHost", address()}, {"publicSite", address() + std::string(PUBLIC_SITE)}};
}

WebHost::Settings WebHost::settings() const {
    return _site->settings;
}

void WebHost::setSettings(Settings settings) {
    _site->settings = std::move(settings);
}

void WebHost::putStaticFile(const std::string& path, std::string bytes) {
    _site->files.put(path, std::move(bytes));
}

void WebHost::removeStaticFile(const std::string& path) {
    _site->files.remove(path);
}

void WebHost::putDictionary(const std::string& fileName, std::string bytes) {
    _site->dictionaries.put(fileName, std::move(bytes));
}

void WebHost::editManifest(std::function<std::string(std::string)> edit) {
    _site->edit = std::move(edit);
}

std::string WebHost::manifestText() const {
    return _site->manifestText();
}

void WebHost::setReceiptJudge(std::function<std::string(const Fields&)> judge) {
    _site->judge = std::move(judge);
}

void WebHost::setAdvertsListener(std::function<void(const Fields&)> listener) {
    _site->advertsListener = std::move(listener);
}

void WebHost::setFurtherControl(std::string help, std::function<void(const Fields&)> control) {
    _site->furtherHelp = std::move(help);
    _site->furtherControl = std::move(control);
}

void WebHost::misbehave(std::string_view pathBeginning, Trouble trouble) {
    _site->troubles.emplace_back(pathBeginning, std::move(trouble));
}

void WebHost::setLine(const LineQuality& quality, unsigned seed) {
    _site->chances = LineChances(quality, seed);
}

void WebHost::behave() {
    _site->troubles.clear();
    _site->deliveries.clear();
}

void WebHost::close() {
    _site->close();
}

void WebHost::open() {
    if (_site->server->isDisposed())
        _site->open(port());
}

void WebHost::silenceLines() {
    _site->server->silenceLines();
}

std::vector<WebHost::Request> WebHost::requests(std::string_view pathBeginning) const {
    std::vector<Request> found;
    std::ranges::copy_if(_site->requests, std::back_inserter(found),
        [&](const Request& request) { return request.path.starts_with(pathBeginning); });
    return found;
}

void WebHost::forgetRequests() {
    _site->requests.clear();
}

std::vector<std::string> WebHost::pathsUnderWay() const {
    std::vector<std::string> paths;
    for (const auto& delivery : _site->deliveries)
        if (delivery.isUsual)
            paths.push_back(delivery.exchange->path);
    return paths;
}

} // namespace sandbox::web
