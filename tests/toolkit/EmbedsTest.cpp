#include "platform/Error.h"
#include "tests/platform/support/TemporaryRoots.h"
#include "tests/toolkit/DeviceTest.h"
#include "toolkit/embeds/EmbedsController.h"
#include "toolkit/textures/TexturesManager.h"

#include <filesystem>
#include <fstream>

using namespace toolkit;

namespace {

class EmbedsControllerTest : public tests::DeviceTest {
protected:
    tests::TemporaryRoots roots;
    const std::string picture = platform::encodePng(platform::Bitmap(30, 20));

    void write(const std::string& path, std::string_view bytes) {
        const std::filesystem::path file = roots.folder + "/packed/assets/" + path;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file, std::ios::binary) << bytes;
    }
};

} // namespace

TEST_F(EmbedsControllerTest, tellsOnceOfEachPictureWhetherItCame) {
    write("whole.png", picture);
    write("cut.png", picture.substr(0, picture.size() / 2)); // Its size can be read.
    write("headless.png", "No picture at all, but long enough to be one.");
    write("tiny.png", "0123456789");
    auto& embeds = EmbedsController::getInstance();
    embeds.registerFiles({"whole.png", "cut.png", "headless.png", "tiny.png", "missing.png"});

    const struct {
        const char* path;
        bool hasTexture;
        const char* told;
    } cases[] = {
        {"whole.png", true, "yes"},
        {"cut.png", true, "no"},
        {"headless.png", false, "no"},
        {"tiny.png", false, "no"},
        {"missing.png", false, "no"},
    };
    for (const auto& [path, hasTexture, expected] : cases) {
        std::string told;
        const auto texture =
            embeds.loadTexture(path, {&embeds, [&told](bool isLoaded) { told += isLoaded ? "yes" : "no"; }});
        EXPECT_EQ(texture != nullptr, hasTexture) << path;
        EXPECT_EQ(texture ? texture->width() : 30, 30) << path;
        EXPECT_EQ(told, hasTexture ? "" : expected) << path;
        run(0.1);
        EXPECT_EQ(told, expected) << path;
    }
    EXPECT_EQ(embeds.loadRawBytesData("tiny.png"), std::nullopt);
    EXPECT_EQ(embeds.loadRawBytesData("whole.png"), picture);
    bool isTold = false;
    EXPECT_THROW(
        embeds.loadTexture("unknown.png", {&embeds, [&](bool isLoaded) { isTold = !isLoaded; }}), platform::Error);
    EXPECT_TRUE(isTold);
    EXPECT_THROW(embeds.loadRawBytesData("../secret"), platform::Error);
}

TEST_F(EmbedsControllerTest, aViewWaitsForItsPictureButNotForOneThatNeverComes) {
    write("good.png", picture);
    write("broken.png", picture.substr(0, 40));
    EmbedsController::getInstance().registerFiles({"good.png", "broken.png"});
    auto& textures = TexturesManager::getInstance();
    for (const char* path : {"good.png", "broken.png"}) {
        const auto texture = textures.getTextureFromEmbeds(path);
        ASSERT_TRUE(texture) << path;
        EXPECT_EQ(textures.getTextureFromEmbeds(path), texture);
        EXPECT_FALSE(textures.isReady(texture)) << path;
        run(0.1);
        EXPECT_TRUE(textures.isReady(texture)) << path;
    }
}
