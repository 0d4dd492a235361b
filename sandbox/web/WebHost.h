#pragma once

#include "platform/HttpServer.h"
#include "sandbox/line/LineQuality.h"
#include "sandbox/web/StaticFiles.h"

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sandbox::web {

/// How an answer goes wrong; what is not set goes right. Several may go together.
struct Trouble {
    static constexpr int ALWAYS = -1;

    int times = ALWAYS;                   ///< So many requests, then all is well again.
    int delayMilliseconds = 0;            ///< Before the first byte.
    int bytesPerSecond = 0;               ///< 0: as fast as it goes.
    int status = 0;                       ///< This error instead of the file.
    std::optional<std::string> instead{}; ///< This under status 200: a public network's log-in page, say.
    std::optional<size_t> length{};       ///< A whole answer of another length than the file: cut off or filled up.
    std::optional<size_t> cutAfter{};     ///< The line is closed after so many bytes, though more were promised.
    bool isDamaged = false;               ///< Right length, wrong bytes.
    bool isSilent = false;                ///< Nothing ever comes.
};

/// The web side of the sandbox: client configuration, manifest, static files, dictionary, maintenance notice, public
/// site, receipts and support desk, on a loopback port and the present loop. The files served are read afresh, so that
/// a changed one is seen by the next client.
class WebHost {
public:
    // Where things are, as `misbehave` and `requests` name them: the beginning of a request's path.
    static constexpr std::string_view CONFIGURATION = "/mobile/client_config/";
    static constexpr std::string_view MAINTENANCE = "/utils/get_time_to_startup.php";
    static constexpr std::string_view RECEIPTS = "/mobile/google_purchase/";
    static constexpr std::string_view ADVERTS = "/adverts/watched"; ///< Where the adverts' network reports.
    static constexpr std::string_view PUBLIC_SITE = "/public/";
    static constexpr std::string_view SUPPORT = "/support";
    static constexpr std::string_view STATIC = "/static/"; ///< Followed by the file's path.
    static constexpr std::string_view PROBE = "/static/probe.txt";
    static constexpr std::string_view MANIFEST = "/static/manifest.";
    static constexpr std::string_view DICTIONARIES = "/dictionaries/"; ///< Followed by the file's name.
    /// For trying out by hand: "/trouble?path=/static/&status=503", "/trouble?maintenance=7200", "/trouble?over";
    /// without fields it tells what can be asked for.
    static constexpr std::string_view CONTROL = "/trouble";

    struct Options {
        std::string staticFolder;     ///< Its whole tree is served and listed in the manifest; may be empty.
        std::string dictionaryFolder; ///< May be empty.
        /// Some of the static files once more, with pictures as GPUs take them, each under the name by which phones
        /// ask.
        std::string compressedFolder{};
        int port = 0; ///< 0: any free one.
    };
    /// What the client configuration tells, and what else can be said in a line.
    struct Settings {
        std::string clientVersion = "*.*.*"; ///< The oldest that may play; "*.*.*": any.
        std::string locale = "en";
        std::string gameHost = "127.0.0.1";
        int gamePort = 0;
        int secondsToStartup = -1; ///< Of a maintenance; -1: none.
    };
    using Fields = std::map<std::string, std::string>;
    struct Request {
        std::string method;
        std::string path;
        Fields fields; ///< Of the address and of the form.
    };

    /// Serves from now on. Throws when the port is taken.
    explicit WebHost(const Options& options);
    ~WebHost() { close(); }
    WebHost(const WebHost&) = delete;

    int port() const { return _server->port(); }
    std::string address() const { return _server->address(); } ///< "http://127.0.0.1:8080", without a slash at the end.

    /// The entries of the application descriptor that lead a client here.
    std::map<std::string, std::string, std::less<>> descriptor() const;

    const Settings& settings() const { return _settings; }
    void setSettings(Settings settings) { _settings = std::move(settings); }

    /// Files that live here only, beside those of the folders and before them; listed in the manifest like them.
    void putStaticFile(const std::string& path, std::string bytes) { _files.put(path, std::move(bytes)); }
    /// Also hides a file of the folder.
    void removeStaticFile(const std::string& path) { _files.remove(path); }
    void putDictionary(const std::string& fileName, std::string bytes) {
        _dictionaries.put(fileName, std::move(bytes));
    }
    /// The manifest's text is given through this before it is packed: a place for foreign lines.
    void editManifest(std::function<std::string(std::string text)> edit) { _edit = std::move(edit); }
    /// The manifest's text as it is now: lines of path|version|size. For a format, each file stands under the name by
    /// which its phones ask for it.
    std::string manifestText(const std::string& format = {});

    /// Judges a receipt; "success" is the answer that lets the client consume it. Unset: all are good.
    void setReceiptJudge(std::function<std::string(const Fields&)> judge) { _judge = std::move(judge); }

    /// Hears who ("user") has watched a rewarded video, and where in the game ("place").
    void setAdvertsListener(std::function<void(const Fields&)> listener) { _advertsListener = std::move(listener); }

    /// Orders at the address for trouble go here too, for what is not on the web; `help` is told below ours.
    void setFurtherControl(std::string help, std::function<void(const Fields&)> control);

    /// Requests whose path begins so (and perhaps goes on) meet this trouble; the latest call that fits wins.
    void misbehave(std::string_view pathBeginning, Trouble trouble) {
        _troubles.emplace_back(pathBeginning, std::move(trouble));
    }
    /// Each answer from now on takes its time; for itself, so that a later one may come first.
    void setLine(const LineQuality& quality, unsigned seed = 1) { _chances = LineChances(quality, seed); }
    /// All troubles are over; who was kept waiting in silence is let go.
    void behave();
    /// Refuses connections, and takes them again on the same port.
    void close();
    void open();
    /// Those that there are, for good, as when the client has gone to another network; new ones are fine.
    void silenceLines() { _server->silenceLines(); }

    /// What was asked so far, in the order of arrival.
    std::vector<Request> requests(std::string_view pathBeginning = {}) const;
    void forgetRequests() { _requests.clear(); }
    /// What the line is still bringing; without answers that meet a trouble.
    std::vector<std::string> pathsUnderWay() const;

private:
    struct Answer {
        std::string body;
        std::string type = "application/octet-stream";
        int status = 200;
    };
    /// An answer that takes its time. Given up, it breaks off.
    struct Delivery {
        std::shared_ptr<platform::HttpExchange> exchange;
        Answer answer;
        Trouble trouble;
        bool isUsual; ///< Only the line delays it.
        size_t sent = 0;
        platform::Loop::Registration timer{};
    };

    void listen(int port);
    void handle(const std::shared_ptr<platform::HttpExchange>& exchange);
    Answer answer(const Request& request);
    Answer configuration();
    Answer staticFile(const std::string& path, const Fields& fields);
    static Answer supportDesk(const Fields& fields);
    Answer control(const Fields& fields);
    static Answer notFound(const std::string& path);

    Trouble takeTrouble(const std::string& path);
    void deliverLater(std::list<Delivery>::iterator delivery, int milliseconds);
    void deliver(std::list<Delivery>::iterator delivery);

    std::shared_ptr<platform::HttpServer> _server;
    StaticFiles _files;
    StaticFiles _compressedFiles; ///< Under the names by which phones ask for them.
    StaticFiles _dictionaries;
    Settings _settings;
    std::function<std::string(std::string)> _edit;
    std::function<std::string(const Fields&)> _judge;
    std::function<void(const Fields&)> _advertsListener;
    std::string _furtherHelp;
    std::function<void(const Fields&)> _furtherControl;
    std::vector<std::pair<std::string, Trouble>> _troubles;
    std::vector<Request> _requests;
    std::list<Delivery> _deliveries;
    LineChances _chances;
};

} // namespace sandbox::web
