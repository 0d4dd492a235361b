#include "services/KayakoController.h"

#include "corelib/LogKeeper.h"
#include "platform/Utf8.h"
#include "platform/Workers.h"
#include "platform/formats/Archive.h"
#include "platform/formats/Digest.h"
#include "platform/formats/Picture.h"
#include "services/Configuration.h"
#include "services/SmartURLLoader.h"

namespace services {

using corelib::Logger;
using corelib::LogKeeper;
using Fields = std::vector<std::pair<std::string, std::string>>;

namespace {

constexpr int SCREENSHOT_QUALITY = 80;

/// One request to the desk, from packing to the reply. It needs no holder.
class DeskRequest : public platform::Object {
public:
    void ask(platform::HttpRequest request) {
        _kept = platform::Loop::current().keep(shared_from_this());
        _loader = platform::create<SmartURLLoader>(SmartURLLoader::CompleteCallback(this, &DeskRequest::handleReply),
            SmartURLLoader::FailCallback(this, &DeskRequest::handleFail));
        _loader->load(std::move(request));
    }

    /// With the session log as it is now, and perhaps the screenshot. Packing a long log takes a while: it is done
    /// aside.
    void submit(const std::string& url, Fields fields, std::shared_ptr<const platform::Bitmap> screenshot = nullptr) {
        _kept = platform::Loop::current().keep(shared_from_this());
        const auto& keeper = LogKeeper::getInstance();
        auto pack = [screenshot, current = keeper.currentSessionLog(), previous = keeper.prevSessionLog()] {
            std::vector<platform::ZipArchive::Entry> entries;
            if (screenshot && !screenshot->pixels.empty())
                entries.push_back({"screenshot.jpg", platform::encodeJpeg(*screenshot, SCREENSHOT_QUALITY)});
            entries.push_back({"log_current.txt", current});
            entries.push_back({"log_previous.txt", previous});
            return platform::encodeBase64(platform::writeZip(entries));
        };
        _packing = platform::Workers::run<std::string>(std::move(pack), [this, url, fields](std::string zip) {
            auto all = fields;
            for (auto& [name, value] : all)
                value = platform::repairUtf8(value);
            all.emplace_back("zip", std::move(zip));
            ask({.url = url, .fields = std::move(all), .isPost = true});
        });
    }

protected:
    DeskRequest(KayakoController::ReplyCallback success, KayakoController::FailCallback fail)
        : _success(std::move(success)), _fail(std::move(fail)) {}

    void destroy() override {
        _packing.reset();
        if (_loader)
            _loader->dispose();
        _kept.reset();
    }

private:
    void handleReply(const std::string&, std::string& reply) {
        const auto success = _success;
        dispose();
        success(reply);
    }
    void handleFail() {
        const auto fail = _fail;
        dispose();
        fail();
    }

    KayakoController::ReplyCallback _success;
    KayakoController::FailCallback _fail;
    platform::Loop::Registration _packing;
    std::shared_ptr<SmartURLLoader> _loader;
    platform::Loop::Registration _kept;
};

struct State {
    std::weak_ptr<DeskRequest> question;
    std::weak_ptr<DeskRequest> submission;
    std::string lastAutoTitle;
};

State& state() {
    static State instance;
    return instance;
}

// Read anew each time: errors are reported from the first moment on, the address comes later.
std::string endpoint() {
    return Configuration::getInstance().kayakoUrl();
}

std::shared_ptr<DeskRequest> newSubmission(
    const KayakoController::ReplyCallback& success = {}, const KayakoController::FailCallback& fail = {}) {
    auto request = platform::create<DeskRequest>(success, fail);
    state().submission = request;
    return request;
}

} // namespace

void KayakoController::getMessageSubjects(
    const ReplyCallback& success, const FailCallback& fail, const std::string& lang) {
    const auto request = platform::create<DeskRequest>(success, fail);
    state().question = request;
    request->ask({.url = endpoint(), .fields = {{"action", "getTicketTypes"}, {"lang", lang}}});
}

void KayakoController::sendMessage(const ReplyCallback& success, const FailCallback& fail, const Ticket& ticket) {
    const auto source = corelib::LogSource::ofClass<KayakoController>();
    const std::string url = ticket.lang.empty() ? endpoint() : endpoint() + "lang=" + ticket.lang;
    Logger::logInfo(source, "theme: " + ticket.theme);
    Logger::logInfo(source, "message: " + ticket.message);
    Logger::logInfo(source, "currentURL = " + url);
    newSubmission(success, fail)
        ->submit(url,
            {{"action", "sendTicket"}, {"subject", ticket.theme}, {"userName", ticket.userName},
                {"email", ticket.email}, {"text", ticket.userEnvInfo + "\n" + ticket.message}, {"type", ticket.type}},
            ticket.screenshot);
}

void KayakoController::sendAutoReportAboutError(
    const std::string& title, const std::string& text, const std::string& userName, const std::string& userEnvInfo) {
    if (title == state().lastAutoTitle || endpoint().empty()) // What happens again later is worth a report then.
        return;
    state().lastAutoTitle = title;
    newSubmission()->submit(endpoint(), {{"action", "sendAutoReport"}, {"errorCode", title}, {"userName", userName},
                                            {"text", userEnvInfo + "\n" + title + "\n" + text}});
}

void KayakoController::sendFeedback(int rating, const std::string& text, const std::string& userName) {
    const std::string number = std::to_string(rating);
    newSubmission()->submit(endpoint(), {{"action", "sendFeedback"}, {"rating", number}, {"userName", userName},
                                            {"text", "rating: " + number + "\n" + text}});
}

void KayakoController::destroy() {
    for (const auto& request : {state().question.lock(), state().submission.lock()})
        if (request)
            request->dispose();
}

} // namespace services
