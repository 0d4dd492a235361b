#include "sandbox/web/WebHost.h"

#include "sandbox/web/StaticFiles.h"

#include <httplib.h>
#include <zip.h>

#include <algorithm>
#include <condition_variable>
#include <cstring>
#include <mutex>
#include <regex>
#include <stdexcept>
#include <thread>

namespace sandbox::web {

using std::chrono::milliseconds;

namespace {

// Each connection under way holds a thread, also one that is kept waiting in silence.
constexpr size_t THREADS = 32;
constexpr const char* HOST = "127.0.0.1";
constexpr const char* PROBE_TEXT = "The way to the static server is open.\n";

struct Answer {
    std::string body;
    std::string type = "application/octet-stream";
    int status = 200;
};

Answer notFound(const std::string& path) {
    return {"Nothing here: " + path + "\n", "text/plain", 404};
}

std::string decoded(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%' && i + 2 < text.size()) {
            result += char(std::strtol(std::string(text.substr(i + 1, 2)).c_str(), nullptr, 16));
            i += 2;
        } else {
            result += text[i] == '+' ? ' ' : text[i];
        }
    }
    return result;
}

void readForm(std::string_view form, WebHost::Fields& fields) {
    while (!form.empty()) {
        const std::string_view field = form.substr(0, form.find('&'));
        form.remove_prefix(std::min(form.size(), field.size() + 1));
        const size_t equals = std::min(field.find('='), field.size());
        if (!field.empty())
            fields.emplace(decoded(field.substr(0, equals)),
                           equals < field.size() ? decoded(field.substr(equals + 1)) : "");
    }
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

std::string zipped(const std::string& entryName, const std::string& text) {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* archiveBytes = zip_source_buffer_create(nullptr, 0, 0, &error);
    zip_source_keep(archiveBytes);
    zip_t* archive = zip_open_from_source(archiveBytes, ZIP_TRUNCATE, &error);
    zip_source_t* entry = zip_source_buffer(archive, text.data(), text.size(), 0);
    const bool isPacked =
        archive && zip_file_add(archive, entryName.c_str(), entry, ZIP_FL_ENC_UTF_8) >= 0 && zip_close(archive) == 0;
    std::string result;
    if (isPacked && zip_source_open(archiveBytes) == 0) {
        zip_source_seek(archiveBytes, 0, SEEK_END);
        result.resize(size_t(zip_source_tell(archiveBytes)));
        zip_source_seek(archiveBytes, 0, SEEK_SET);
        zip_source_read(archiveBytes, result.data(), result.size());
        zip_source_close(archiveBytes);
    }
    zip_source_free(archiveBytes);
    if (result.empty())
        throw std::runtime_error("The manifest could not be packed.");
    return result;
}

/// A phone with compressed textures asks for other names; here lies one kind of picture only.
std::string plainName(const std::string& path) {
    static const std::regex COMPRESSED("^(.*)\\.(etc1|etc2|pvrtc|dxt)\\.(atf|zip)$");
    std::smatch parts;
    if (!std::regex_match(path, parts, COMPRESSED))
        return path;
    return parts[1].str() + (parts[3] == "atf" ? ".png" : ".zip");
}

std::string damaged(std::string bytes) {
    for (size_t i = 0; i < bytes.size(); i += 1 + bytes.size() / 7)
        bytes[i] = char(~bytes[i]);
    return bytes;
}

} // namespace

struct WebHost::Server {
    struct MetTrouble {
        std::string pathBeginning;
        Trouble trouble;
    };

    explicit Server(Options options) : files(options.staticFolder), dictionaries(options.dictionaryFolder) {
        files.put(std::string(PROBE.substr(STATIC.size())), PROBE_TEXT);
    }

    void open(int wantedPort);
    void close();
    void handle(const httplib::Request& request, httplib::Response& response, std::string_view form);

    Answer answer(const Request& request);
    Answer configuration();
    Answer staticFile(const std::string& path);
    Answer supportDesk(const Fields& fields) const;
    std::string manifestText() { return edit ? edit(files.manifest()) : files.manifest(); }

    Trouble takeTrouble(const std::string& path);
    void send(Answer answer, const Trouble& trouble, httplib::Response& response);
    /// False when all waiting was called off meanwhile.
    bool wait(milliseconds time);

    int port = 0;
    mutable std::mutex mutex;
    std::condition_variable peace;
    uint64_t peaces = 0; ///< Each ends the waits of before.
    StaticFiles files;
    StaticFiles dictionaries;
    Settings settings;
    std::function<std::string(std::string)> edit;
    std::function<std::string(const Fields&)> judge;
    std::vector<MetTrouble> troubles;
    std::vector<Request> requests;

    std::unique_ptr<httplib::Server> http;
    std::thread listener;
};

void WebHost::Server::open(int wantedPort) {
    http = std::make_unique<httplib::Server>();
    http->new_task_queue = [] { return new httplib::ThreadPool(THREADS); };
    http->set_tcp_nodelay(true);
    // An idle connection would hold its thread, and the end of the host with it.
    http->set_keep_alive_max_count(1);
    // Two hosts on one port would each get some of the requests.
    http->set_socket_options([](socket_t socket) {
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    http->Get(".*", [this](const auto& request, auto& response) { handle(request, response, {}); });
    // Read by ourselves: the library refuses forms as long as a report with its log.
    http->Post(".*", [this](const auto& request, auto& response, const httplib::ContentReader& read) {
        std::string form;
        read([&form](const char* data, size_t size) {
            form.append(data, size);
            return true;
        });
        handle(request, response, form);
    });

    port = wantedPort ? (http->bind_to_port(HOST, wantedPort) ? wantedPort : -1) : http->bind_to_any_port(HOST);
    if (port <= 0)
        throw std::runtime_error("The web host can't have port " + std::to_string(wantedPort) + ".");
    listener = std::thread([this] { http->listen_after_bind(); });
    // Asked to stop before it runs, it would not hear it.
    while (!http->is_running())
        std::this_thread::yield();
}

void WebHost::Server::close() {
    if (!http)
        return;
    {
        const std::lock_guard lock(mutex);
        ++peaces;
        peace.notify_all();
    }
    http->stop();
    listener.join();
    http.reset();
}

void WebHost::Server::handle(const httplib::Request& request, httplib::Response& response, std::string_view form) {
    // Addresses are put together from a base and a path, each perhaps with its slash.
    static const std::regex SLASHES("//+");
    Request asked{request.method, std::regex_replace(request.path, SLASHES, "/"), {}};
    for (const auto& [name, value] : request.params)
        asked.fields.emplace(name, value);
    readForm(form, asked.fields);

    std::unique_lock lock(mutex);
    requests.push_back(asked);
    const Trouble trouble = takeTrouble(asked.path);
    Answer result = answer(asked);
    const auto judgeOfReceipts = judge;
    lock.unlock();

    // It may well ask something of this host.
    if (asked.path == RECEIPTS && judgeOfReceipts)
        result.body = judgeOfReceipts(asked.fields);
    send(std::move(result), trouble, response);
}

Answer WebHost::Server::answer(const Request& request) {
    const std::string& path = request.path;
    const auto restAfter = [&path](std::string_view beginning) { return path.substr(beginning.size()); };
    if (path.starts_with(CONFIGURATION))
        return configuration();
    if (path == MAINTENANCE)
        return {std::to_string(settings.secondsToStartup), "text/plain"};
    if (path == RECEIPTS)
        return {"success", "text/plain"};
    if (path.starts_with(PUBLIC_SITE))
        return {"<html><body>A public page: the internet is there.</body></html>\n", "text/html"};
    if (path == SUPPORT)
        return supportDesk(request.fields);
    if (path.starts_with(STATIC))
        return staticFile(restAfter(STATIC));
    if (path.starts_with(DICTIONARIES)) {
        if (auto bytes = dictionaries.read(restAfter(DICTIONARIES)))
            return {std::move(*bytes)};
    }
    return notFound(path);
}

Answer WebHost::Server::configuration() {
    const std::string host = "http://" + std::string(HOST) + ":" + std::to_string(port);
    const auto element = [](const char* name, const std::string& text) {
        return std::string("<") + name + ">" + escaped(text) + "</" + name + ">";
    };
    const std::string manifest =
        std::string(MANIFEST.substr(STATIC.size())) + "{atf}.zip?v=" + StaticFiles::versionOf(manifestText());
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

Answer WebHost::Server::staticFile(const std::string& path) {
    if (path.starts_with(MANIFEST.substr(STATIC.size())))
        return {zipped("manifest.txt", manifestText()), "application/zip"};
    for (const std::string& name : {path, plainName(path)}) {
        if (auto bytes = files.read(name))
            return {std::move(*bytes)};
    }
    return notFound(path);
}

Answer WebHost::Server::supportDesk(const Fields& fields) const {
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

Trouble WebHost::Server::takeTrouble(const std::string& path) {
    for (size_t i = troubles.size(); i-- > 0;) {
        Trouble& trouble = troubles[i].trouble;
        if (!path.starts_with(troubles[i].pathBeginning) || trouble.times == 0)
            continue;
        if (trouble.times > 0)
            --trouble.times;
        return trouble;
    }
    return {};
}

void WebHost::Server::send(Answer answer, const Trouble& trouble, httplib::Response& response) {
    if (trouble.isSilent)
        wait(std::chrono::hours(1));
    if (trouble.delayMilliseconds > 0)
        wait(milliseconds(trouble.delayMilliseconds));
    if (trouble.instead)
        answer = {*trouble.instead, "text/html"};
    if (trouble.status)
        answer = {"Trouble on request.\n", "text/plain", trouble.status};
    if (trouble.isDamaged)
        answer.body = damaged(std::move(answer.body));
    if (trouble.length)
        answer.body.resize(*trouble.length, '#');

    response.status = answer.status;
    if (answer.body.empty() || (!trouble.bytesPerSecond && !trouble.cutAfter)) {
        response.set_content(answer.body, answer.type);
        return;
    }
    const size_t end = std::min(answer.body.size(), trouble.cutAfter.value_or(answer.body.size()));
    const size_t rate = size_t(trouble.bytesPerSecond);
    const size_t size = answer.body.size();
    response.set_content_provider(
        size, answer.type, [this, end, rate, body = std::move(answer.body)](size_t offset, size_t, auto& sink) {
            if (offset >= end)
                return false; // The library closes the line.
            const size_t part = rate ? std::clamp<size_t>(rate / 20, 1, end - offset) : end - offset;
            if (rate && !wait(milliseconds(1000 * part / rate)))
                return false;
            return sink.write(body.data() + offset, part);
        });
}

bool WebHost::Server::wait(milliseconds time) {
    std::unique_lock lock(mutex);
    return !peace.wait_for(lock, time, [this, before = peaces] { return peaces != before; });
}

WebHost::WebHost(Options options) : _server(std::make_unique<Server>(options)) {
    _server->open(options.port);
}

WebHost::~WebHost() {
    _server->close();
}

int WebHost::port() const {
    return _server->port;
}

std::string WebHost::address() const {
    return "http://" + std::string(HOST) + ":" + std::to_string(_server->port);
}

WebHost::Settings WebHost::settings() const {
    const std::lock_guard lock(_server->mutex);
    return _server->settings;
}

void WebHost::setSettings(Settings settings) {
    const std::lock_guard lock(_server->mutex);
    _server->settings = std::move(settings);
}

void WebHost::putStaticFile(const std::string& path, std::string bytes) {
    const std::lock_guard lock(_server->mutex);
    _server->files.put(path, std::move(bytes));
}

void WebHost::removeStaticFile(const std::string& path) {
    const std::lock_guard lock(_server->mutex);
    _server->files.remove(path);
}

void WebHost::putDictionary(const std::string& fileName, std::string bytes) {
    const std::lock_guard lock(_server->mutex);
    _server->dictionaries.put(fileName, std::move(bytes));
}

void WebHost::editManifest(std::function<std::string(std::string)> edit) {
    const std::lock_guard lock(_server->mutex);
    _server->edit = std::move(edit);
}

std::string WebHost::manifestText() const {
    const std::lock_guard lock(_server->mutex);
    return _server->manifestText();
}

void WebHost::setReceiptJudge(std::function<std::string(const Fields&)> judge) {
    const std::lock_guard lock(_server->mutex);
    _server->judge = std::move(judge);
}

void WebHost::misbehave(std::string_view pathBeginning, Trouble trouble) {
    const std::lock_guard lock(_server->mutex);
    _server->troubles.push_back({std::string(pathBeginning), std::move(trouble)});
}

void WebHost::behave() {
    const std::lock_guard lock(_server->mutex);
    _server->troubles.clear();
    ++_server->peaces;
    _server->peace.notify_all();
}

void WebHost::close() {
    _server->close();
}

void WebHost::open() {
    if (!_server->http)
        _server->open(_server->port);
}

std::vector<WebHost::Request> WebHost::requests(std::string_view pathBeginning) const {
    const std::lock_guard lock(_server->mutex);
    std::vector<Request> found;
    std::ranges::copy_if(_server->requests, std::back_inserter(found),
                         [&](const Request& request) { return request.path.starts_with(pathBeginning); });
    return found;
}

void WebHost::forgetRequests() {
    const std::lock_guard lock(_server->mutex);
    _server->requests.clear();
}

} // namespace sandbox::web
