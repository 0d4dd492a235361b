#include "corelib/GameCookie.h"
#include "corelib/LaunchParams.h"
#include "corelib/LogKeeper.h"
#include "platform/Error.h"
#include "platform/device/LocalServices.h"
#include "platform/formats/Archive.h"
#include "platform/formats/Picture.h"
#include "services/Configuration.h"
#include "services/ErrorsProcessor.h"
#include "services/KayakoController.h"
#include "services/notifications/NotificationManager.h"
#include "services/purchases/BillingProvider.h"
#include "tests/Base64.h"
#include "tests/services/ServicesTest.h"

#include <gmock/gmock.h>

using namespace services;
using corelib::GameCookie;
using corelib::Logger;
using corelib::LogKeeper;
using sandbox::web::WebHost;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

class SupportDeskTest : public ServicesTest {
protected:
    SupportDeskTest() {
        LogKeeper::getInstance().init();
        platform::Guard::setReporter(
            [](const auto& error) { ErrorsProcessor::getInstance().processUncaughtErrorEvent(error); });
    }
    ~SupportDeskTest() override {
        platform::Guard::setReporter(nullptr);
        Logger::unregisterOutput(&LogKeeper::getInstance());
    }

    std::vector<WebHost::Request> requests() { return host.requests(WebHost::SUPPORT); }
    static std::string field(const WebHost::Request& request, const std::string& name) {
        const auto found = request.fields.find(name);
        return found == request.fields.end() ? "" : found->second;
    }
    static std::vector<platform::ZipArchive::Entry> attachments(const WebHost::Request& request) {
        const auto archive = platform::ZipArchive::read(tests::decodeBase64(field(request, "zip")));
        return archive ? archive->entries() : std::vector<platform::ZipArchive::Entry>();
    }
    /// All that a request says, its attachments unpacked.
    static std::string allOf(const WebHost::Request& request) {
        std::string all = request.path;
        for (const auto& [name, value] : request.fields)
            if (name != "zip")
                all += "\n" + name + "=" + value;
        for (const auto& entry : attachments(request))
            all += "\n" + entry.name + "\n" + entry.bytes;
        return all;
    }
};

class Shop : public platform::Object {
public:
    void open(const std::string& what) { throw platform::Error("no " + what); }
};

} // namespace

TEST_F(SupportDeskTest, reportsAnErrorOnceUntilAnotherComes) {
    const auto shop = platform::create<Shop>();
    for (const char* what : {"price", "price", "goods", "price"})
        platform::Guard::run([&] { shop->open(what); });
    EXPECT_TRUE(until([&] { return requests().size() == 3; }));
    pass(1000);
    ASSERT_EQ(requests().size(), 3u);

    const auto report = requests().front();
    EXPECT_EQ(field(report, "action") + " " + field(report, "userName"), "sendAutoReport unknown");
    EXPECT_THAT(field(report, "errorCode"), testing::MatchesRegex("Error: no (price|goods) at .*Shop::open\\(\\)"));
    EXPECT_THAT(field(report, "text"), HasSubstr("Domain: ExtApi not available\n"));
    EXPECT_THAT(field(report, "text"), HasSubstr(field(report, "errorCode") + "\n\nat "));

    const auto files = attachments(report);
    ASSERT_EQ(files.size(), 2u);
    EXPECT_EQ(files[0].name + files[1].name + files[1].bytes, "log_current.txtlog_previous.txt");
    EXPECT_THAT(files[0].bytes, HasSubstr("[ERROR] [ErrorsProcessor] Error: no price"));
}

TEST_F(SupportDeskTest, errorsBeforeTheConfigurationDoNoHarmToLaterReports) {
    Configuration::getInstance().processConfig("<config/>");
    ErrorsProcessor::getInstance().processErrorMessage("Early", "too early");
    pass(1000);
    Configuration::getInstance().processConfig("<c><urls><kayako>" + host.address() + "/support?</kayako></urls></c>");
    ErrorsProcessor::getInstance().processErrorMessage("Late", "first line\nrest");
    EXPECT_TRUE(until([&] { return requests().size() == 1; }));
    EXPECT_EQ(field(requests()[0], "errorCode"), "first line");
    EXPECT_THAT(field(requests()[0], "text"), HasSubstr("\nfirst line\n\nrest"));
}

TEST_F(SupportDeskTest, carriesThePlayersTicketAndTellsWhatCameOfIt) {
    std::string outcome;
    const KayakoController::ReplyCallback success = [&](const std::string& reply) { outcome += "+" + reply; };
    const KayakoController::FailCallback fail = [&] { outcome += "-"; };
    KayakoController::getMessageSubjects(success, fail, "en");
    EXPECT_TRUE(until([&] { return !outcome.empty(); }));
    EXPECT_THAT(outcome, HasSubstr("\"A question\""));

    const KayakoController::Ticket ticket{.screenshot = std::make_shared<platform::Bitmap>(40, 30),
        .theme = "A question",
        .type = "3",
        .email = "a+b@c.d",
        .message = "Where & why?\nЯ",
        .userName = "Ann",
        .userEnvInfo = "env",
        .lang = "en"};
    outcome.clear();
    KayakoController::sendMessage(success, fail, ticket);
    EXPECT_TRUE(until([&] { return !outcome.empty(); }));
    EXPECT_THAT(outcome, StartsWith("+"));
    const auto sent = requests().back();
    std::vector<std::string> values;
    for (const char* name : {"lang", "action", "subject", "userName", "email", "text", "type"})
        values.push_back(field(sent, name));
    EXPECT_THAT(values, ElementsAre("en", "sendTicket", "A question", "Ann", "a+b@c.d", "env\nWhere & why?\nЯ", "3"));
    ASSERT_EQ(attachments(sent).size(), 3u);
    EXPECT_EQ(attachments(sent)[0].name, "screenshot.jpg");
    EXPECT_EQ(platform::decodePicture(attachments(sent)[0].bytes)->width, 40);

    host.misbehave(WebHost::SUPPORT, {.status = 500});
    outcome.clear();
    KayakoController::sendMessage(success, fail, ticket);
    KayakoController::sendFeedback(2, "fine", "Ann");
    EXPECT_TRUE(until([&] { return !outcome.empty() && requests().size() == 4; }));
    pass(1000);
    EXPECT_EQ(outcome, "-");
    EXPECT_THAT(allOf(requests()[2]) + allOf(requests()[3]), HasSubstr("text=rating: 2\nfine"));
}

TEST_F(SupportDeskTest, noCredentialEverLeavesWithAReport) {
    // What the client knows and nobody else may: the login key, and the receipts of paid goods.
    const std::string loginKey = "KEY-4711-SECRET";
    platform::installLocalServices();
    Logger::init();
    GameCookie::setValue("deviceKey", loginKey, GameCookie::SCOPE_AUTH, GameCookie::Flush::NOW);
    corelib::LaunchParams::getQueryParams().set("device_key", loginKey);

    const auto billing = platform::create<BillingProvider>();
    billing->initialize("key", host.address() + std::string(WebHost::RECEIPTS));
    billing->addProductsList({"1"});
    billing->setUserId(5);
    pass(100);
    billing->buyProduct("1");
    EXPECT_TRUE(until([&] { return !host.requests(WebHost::RECEIPTS).empty(); }));
    const std::string receipt = field(host.requests(WebHost::RECEIPTS)[0], "receipt");
    EXPECT_THAT(receipt, HasSubstr("signedData"));
    host.forgetRequests();

    ErrorsProcessor::getInstance().processErrorMessage("Test", "something went wrong");
    KayakoController::sendFeedback(5, "good", "Ann");
    KayakoController::sendMessage({}, {},
        {.theme = "t",
            .type = "1",
            .message = "m",
            .userEnvInfo = ErrorsProcessor::getInstance().getEnvironmentInfo()});
    EXPECT_TRUE(until([&] { return requests().size() == 3; }));
    for (const auto& request : host.requests()) {
        const std::string all = allOf(request);
        EXPECT_THAT(all, HasSubstr("Client version"));
        for (const std::string& secret : {loginKey, receipt, std::string("receipt-1"), std::string("signature")})
            EXPECT_EQ(all.find(secret), std::string::npos) << secret;
    }
    corelib::LaunchParams::getQueryParams().remove("device_key");
}
