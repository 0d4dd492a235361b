#include "corelib/Logger.h"
#include "display/Image.h"
#include "platform/formats/Picture.h"
#include "tests/display/AtfFile.h"
#include "tests/game/ui/ContentFixture.h"

using TexturesTest = tests::ContentFixture;

/// Each session reads the dictionary anew, while some textures stay for the life of the program.
TEST_F(TexturesTest, artThatDidNotChangeIsThereOnlyOnce) {
    auto& textures = game::assets::GameTexturesManager::getInstance();
    const auto held = textures.getTextureByDicKey("container.bg");
    setLanguage("ru");
    EXPECT_EQ(textures.getTextureByDicKey("tooltip.bg")->storage(), held->storage());
}

TEST_F(TexturesTest, anAtlasIsGoneWithTheLastOfItsPictures) {
    auto& textures = game::assets::GameTexturesManager::getInstance();
    auto chest = textures.getTextureByDicKey("chest.wood.open");
    const std::weak_ptr<display::TextureStorage> atlas = chest->storage();
    ASSERT_TRUE(loop.turnUntil([&] { return frames(1), chest->isReady(); }));
    chest.reset();
    EXPECT_TRUE(atlas.expired());
}

/// Whatever is wrong with the compressed picture, the log says so, and the plain one takes its place.
TEST_F(TexturesTest, aCompressedAtlasIsWorthATry) {
    using tests::AtfFile;
    const AtfFile blue{.blocks = {AtfFile::dxt(0x001F), "", AtfFile::etc(0, 0, 255), ""}};
    AtfFile small = blue, packed = blue;
    small.widthPower = small.heightPower = 2;
    small.levels = 3;
    std::string unreadable = packed.bytes();
    unreadable[12] = 2; // JPEG XR and LZMA.
    const std::pair<const char*, std::string> cases[] = {{"sound", blue.bytes()}, {"missing", ""},
        {"cut", blue.bytes().substr(0, 50)}, {"longer", blue.bytes() + "x"}, {"packed", unreadable},
        {"smaller", small.bytes()}, {"foreign", AtfFile{.blocks = {"", "x", "", ""}}.bytes()}};
    platform::Bitmap red(8, 8);
    for (size_t i = 0; i < red.pixels.size(); ++i)
        red.pixels[i] = i % 4 == 0 || i % 4 == 3 ? 255 : 0;

    auto& textures = services::AtfHelper::getInstance();
    textures.setCanUseAtfTextures(true);
    for (const auto& [name, compressed] : cases) {
        const std::string folder = std::string(name) + "/";
        platform::Files::write(folder + "atlas.png", platform::encodePng(red));
        const std::string file = textures.modifyResourcePathForCurrentPlatform(folder + "atlas.png");
        if (!compressed.empty())
            platform::Files::write(file, compressed);
        const auto atlas = platform::create<game::assets::RemoteAtlas>(folder + "atlas.png",
            R"(<TextureAtlas width="8" height="8"><SubTexture name="coin" width="4" height="4"/></TextureAtlas>)");
        const auto image = root->add<display::Image>(atlas->texture("coin", true, {}));
        ASSERT_TRUE(loop.turnUntil([&] { return frames(1), atlas->isLoaded(); })) << name;

        const bool isSound = std::string(name) == "sound";
        EXPECT_EQ(pixel(1, 1), isSound ? 0x0000FFu : 0xFF0000u) << name;
        const auto& log = corelib::Logger::messages();
        const bool isTold = std::ranges::any_of(
            log, [&](const auto& message) { return message->body.find("key: " + file) != std::string::npos; });
        EXPECT_EQ(isTold, !isSound) << name;
        image->dispose();
    }
    textures.setCanUseAtfTextures(false);
}

TEST_F(TexturesTest, whatOnlyThisClientShowsMayBeMissing) {
    auto& dictionaries = game::dictionary::DictionariesManager::getInstance();
    dictionaries.setDictionary(std::make_shared<proto::Dictionary>(), "en"); // Of a server with no art at all.
    dictionaries.dispatchEventWith(game::dictionary::DictionariesManager::PROCESSED);
    const auto widthOf = [](const char* key) {
        return game::assets::GameTexturesManager::getInstance().getTextureByDicKey(key)->width();
    };
    EXPECT_EQ(widthOf("combat.field_bg"), 1) << "nothing to be seen";
    EXPECT_EQ(widthOf("header.bg"), 30) << "red: any content has it";
}
