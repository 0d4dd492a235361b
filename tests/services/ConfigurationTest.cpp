#include "services/Configuration.h"

#include "corelib/LaunchParams.h"
#include "corelib/console/Console.h"
#include "services/AtfHelper.h"

#include <gtest/gtest.h>

using namespace services;
using corelib::LaunchParams;

namespace {

class ConfigurationTest : public testing::Test {
protected:
    ~ConfigurationTest() override { setParams("{}"); }

    static void setParams(const std::string& json) { LaunchParams::setLaunchParams({{"app_params", json}}); }

    static const Configuration& configured(std::string_view content, std::string_view params = "{}") {
        setParams(std::string(params));
        auto& configuration = Configuration::getInstance();
        EXPECT_TRUE(configuration.processConfig("<?xml version=\"1.0\"?><any>" + std::string(content) + "</any>"));
        configuration.init();
        return configuration;
    }
};

} // namespace

TEST_F(ConfigurationTest, completesAddressesWithTheScheme) {
    const struct {
        const char* written;
        const char* complete;
    } cases[] = {{"host/s", "https://host/s"}, {"//host/s", "https://host/s"}, {"http://host/s", "http://host/s"},
        {"", "https://"}};
    for (const auto& [written, complete] : cases) {
        const std::string text = written;
        const auto& configuration = configured(
            "<content><static>" + text + "</static><client>" + text + "</client><dic>" + text + "</dic></content>");
        EXPECT_EQ(configuration.staticPath(), complete);
        EXPECT_EQ(configuration.dictionariesPath(), complete);
        EXPECT_EQ(configuration.clientPath(), text);
    }
    EXPECT_EQ(configured("<content><static>\n\thost/s\n</static></content>").staticPath(), "https://host/s");
}

TEST_F(ConfigurationTest, launchParametersGoBeforeTheDocument) {
    const std::string document =
        "<locale>ru</locale><urls><manifest>m.zip?v=1</manifest></urls>"
        "<server><host>a</host><port>7000</port></server><content><static>s</static></content>";
    const auto& configuration = configured(
        document, R"({"server_host":"b","server_port":"x","protocol":"http:","static_path":"","ip":"1.2.3.4"})");
    EXPECT_EQ(configuration.serverHost(), "b");
    EXPECT_EQ(configuration.serverPort(), 7000u);
    EXPECT_EQ(configuration.staticPath(), "http://s");
    EXPECT_EQ(configuration.ip(), "1.2.3.4");
    EXPECT_EQ(configuration.locale() + configuration.manifestUrl() + configuration.kayakoUrl(), "rum.zip?v=1");
    EXPECT_EQ(configured(document, R"({"server_port":8000})").serverPort(), 8000u);

    EXPECT_FALSE(Configuration::getInstance().processConfig("<html><body>log in first"));
    EXPECT_FALSE(Configuration::getInstance().processConfig(""));
    EXPECT_EQ(configuration.locale(), "ru");
}

TEST_F(ConfigurationTest, choosesTheFormOfTexturesByTheGpu) {
    auto& helper = AtfHelper::getInstance();
    EXPECT_TRUE(helper.isAndroid());
    for (const char* version : {"2.0", "", "ES 3.2"}) {
        helper.detectFormatByOpenGlVersion(version);
        EXPECT_EQ(helper.compressionFormat(), "etc1") << version;
    }
    helper.detectFormatByOpenGlVersion("3.0");
    const std::pair<const char*, const char*> cases[] = {{"ui/main_atlas.png", "ui/main_atlas.etc2.atf"},
        {"anim/hero.zip", "anim/hero.etc2.zip"}, {"atlas.png.meta", "atlas.png.meta"}, {"hero.png", "hero.png"}};
    for (const auto& [path, rewritten] : cases)
        EXPECT_EQ(helper.modifyResourcePathForCurrentPlatform(path), rewritten);
    corelib::Console::executeCommand("debug atf off");
    EXPECT_EQ(helper.modifyResourcePathForCurrentPlatform("atlas.png"), "atlas.png");
    corelib::Console::executeCommand("debug atf on");
}
