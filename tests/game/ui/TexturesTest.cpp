#include "corelib/Logger.h"
#include "display/Image.h"
#include "game/navigation/ScreenManager.h"
#include "game/ui/background/Background.h"
#include "platform/HttpServer.h"
#include "platform/formats/Archive.h"
#include "platform/formats/Picture.h"
#include "proto/dictionary.pb.h"
#include "services/Configuration.h"
#include "services/InternetAccessTester.h"
#include "tests/display/AtfFile.h"
#include "tests/game/ui/ContentFixture.h"

using TexturesTest = tests::ContentFixture;

namespace {

std::string pictureOf(uint32_t rgb) {
    platform::Bitmap bitmap(8, 8);
    for (size_t i = 0; i < bitmap.pixels.size(); ++i)
        bitmap.pixels[i] = i % 4 == 3 ? 255 : uint8_t(rgb >> (16 - 8 * (i % 4)));
    return platform::encodePng(bitmap);
}

/// A web host that has what it is given, and is asked for pictures.
class HostedTexturesTest : public tests::ContentFixture {
protected:
    HostedTexturesTest() {
        auto& configuration = services::Configuration::getInstance();
        configuration.processConfig("<any><content><static>" + host->address() + "</static></content></any>");
        configuration.init();
    }
    ~HostedTexturesTest() override {
        services::InternetAccessTester::destroyInstance();
        services::Configuration::destroyInstance();
    }

    std::map<std::string, std::string> files;
    std::map<std::string, int> asked;
    bool isAway = false;
    std::shared_ptr<platform::HttpServer> host =
        platform::create<platform::HttpServer>(0, [this](const auto& exchange) {
            ++asked[exchange->path];
            if (isAway)
                return; // Cuts the line.
            const auto file = files.find(exchange->path);
            const bool isPicture = exchange->path.ends_with(".png");
            if (isPicture && file == files.end())
                exchange->answer(404, "not found");
            else
                exchange->answer(200, isPicture ? file->second : "the internet is there");
        });
    game::assets::GameTexturesManager& textures = game::assets::GameTexturesManager::getInstance();
};

} // namespace

TEST_F(TexturesTest, aBackgroundReachesTheEdgesOfEachScreen) {
    const auto picture = game::assets::GameTexturesManager::getInstance().getTextureByDicKey("combat.bg");
    for (const auto& [width, height] : {std::pair(1720, 1080), {2520, 1080}, {1720, 1376}}) {
        const auto background = platform::create<game::ui::Background>();
        background->setSize(width, height);
        background->prepareTransition(picture, false);
        const auto& image = *background->childAt(0);
        EXPECT_TRUE(image.x() <= 0 && image.x() + image.width() >= width) << width;
        EXPECT_TRUE(image.y() <= 0 && image.y() + image.height() >= height) << height;
    }
}

/// Each session reads the dictionary anew, while some textures stay for the life of the program.
TEST_F(TexturesTest, artThatDidNotChangeIsThereOnlyOnce) {
    auto& textures = game::assets::GameTexturesManager::getInstance();
    const auto held = textures.getTextureByDicKey("container.bg");
    setLanguage("ru");
    EXPECT_EQ(textures.getTextureByDicKey("tooltip.bg")->storage(), held->storage());
}

TEST_F(TexturesTest, anAtlasIsGoneWithTheLastOfItsPictures) {
    auto& textures = game::assets::GameTexturesManager::getInstance();
    auto clover = textures.getTextureByDicKey("slot.clover");
    const std::weak_ptr<display::TextureStorage> atlas = clover->storage();
    ASSERT_TRUE(loop.turnUntil([&] { return frames(1), clover->isReady(); }));
    clover.reset();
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

    auto& textures = services::AtfHelper::getInstance();
    textures.setCanUseAtfTextures(true);
    for (const auto& [name, compressed] : cases) {
        const std::string folder = std::string(name) + "/";
        platform::Files::write(folder + "atlas.png", pictureOf(0xFF0000));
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

        // After a lost context the one that was good comes back.
        const auto tries = [&] {
            return std::ranges::count_if(corelib::Logger::messages(),
                [&](const auto& message) { return message->body.find("key: " + file) != std::string::npos; });
        };
        const auto before = tries();
        display->loseContext();
        ASSERT_TRUE(loop.turnUntil([&] { return frames(1), image->texture()->isReady(); })) << name;
        EXPECT_EQ(pixel(1, 1), isSound ? 0x0000FFu : 0xFF0000u) << name;
        EXPECT_EQ(tries(), before) << name;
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

TEST_F(TexturesTest, anAtlasThatWasGivenUpAndIsWantedAgainIsReadyOnceItIsThere) {
    auto& textures = game::assets::GameTexturesManager::getInstance();
    textures.getTextureByDicKey("slot.clover"); // Nobody keeps it.
    const auto wanted = textures.getTextureByDicKey("slot.clover");
    std::optional<bool> isThere;
    textures.addReadyCallback(wanted, [&] { isThere = wanted->isReady(); });
    ASSERT_TRUE(loop.turnUntil([&] { return frames(1), isThere.has_value(); }));
    EXPECT_TRUE(*isThere);
}

/// New content while he plays: the ring lies where the coin was. What was seen before is still seen.
TEST_F(HostedTexturesTest, anAtlasThatChangesShowsEachPictureAsItIs) {
    const auto tell = [](int version, const std::string& name) {
        proto::main::DictionaryData data;
        auto& parameter = *data.add_parameters(); // No dictionary is accepted without it.
        parameter.set_pname("auth.nick_regexp");
        parameter.set_pvalue("^[a-z]{3,16}$");
        auto& atlas = *data.add_atlases();
        atlas.set_atlas_id(1);
        atlas.set_path("hosted/");
        atlas.set_version(version);
        atlas.set_atlas_data(R"(<TextureAtlas width="8" height="8"><SubTexture name=")" + name +
                             R"(" width="8" height="8"/></TextureAtlas>)");
        auto& dictionaries = game::dictionary::DictionariesManager::getInstance();
        const auto reading = proto::Dictionary::read(platform::deflateZlib(data.SerializePartialAsString()));
        dictionaries.setDictionary(reading.dictionary, "en");
        dictionaries.dispatchEventWith(game::dictionary::DictionariesManager::PROCESSED);
    };
    const auto show = [&](const char* link) {
        const auto image = root->add<display::Image>(textures.getTextureByDicLink(link));
        frames(60);
        return image;
    };
    platform::Files::write("hosted/atlas.png", pictureOf(0xFF0000)); // As the start brings it.
    platform::Files::write("hosted/atlas.png.meta", "7");
    tell(1, "coin");
    show(R"({"u": "hosted/coin.png"})");
    files["/hosted/atlas.png"] = pictureOf(0x0000FF);
    tell(2, "ring");
    show(R"({"u": "hosted/ring.png"})")->setX(10);
    for (const char* when : {"at first", "after a lost context"}) {
        EXPECT_EQ(pixel(1, 1), 0xFF0000u) << when;
        EXPECT_EQ(pixel(11, 1), 0x0000FFu) << when;
        display->loseContext();
        frames(60);
    }
    // Of the two forms that lie in the storage, one is older.
    using tests::AtfFile;
    auto& forms = services::AtfHelper::getInstance();
    forms.setCanUseAtfTextures(true);
    const std::string packed = forms.modifyResourcePathForCurrentPlatform("hosted/atlas.png");
    platform::Files::write(packed, AtfFile{.blocks = {AtfFile::dxt(0x07E0), "", AtfFile::etc(0, 255, 0), ""}}.bytes());
    platform::Files::write(packed + ".meta", "v=3");
    tell(3, "star");
    show(R"({"u": "hosted/star.png"})")->setX(20);
    tell(4, "moon");
    display->loseContext();
    frames(60);
    EXPECT_EQ(pixel(21, 1), 0x00FF00u);
    forms.setCanUseAtfTextures(false);
}

TEST_F(HostedTexturesTest, whatLiesDamagedInTheStorageIsFetchedAtOnce) {
    platform::Files::write("hosted/torn.png", pictureOf(0xFF).substr(0, 60));
    files["/hosted/torn.png"] = pictureOf(0xFF);
    const auto picture = textures.getTextureByPath("hosted/torn.png");
    frames(30);
    EXPECT_TRUE(picture->isReady());
}

TEST_F(HostedTexturesTest, aMissingPictureIsAskedForAgainWhenThereIsHope) {
    const auto openScreen = [] {
        auto& screens = game::navigation::ScreenManager::getInstance();
        screens.dispatchEventWith(game::navigation::ScreenManager::SCREEN_CHANGED);
    };
    const std::string path = "/hosted/late.png";
    const auto picture = textures.getTextureByPath("hosted/late.png");
    frames(500 * 60);
    const int triesUntilTheLongestPause = asked[path];
    frames(650 * 60);
    EXPECT_GT(asked[path], triesUntilTheLongestPause) << "the last pause comes again and again";

    files[path] = pictureOf(0xFF);
    frames(60);
    EXPECT_FALSE(picture->isReady());
    openScreen();
    frames(60);
    EXPECT_TRUE(picture->isReady()) << "somebody looks for it";

    files.erase(path);
    const auto other = textures.getTextureByPath("hosted/other.png");
    frames(60 * 60);
    isAway = true;
    openScreen();
    frames(60 * 60);
    files["/hosted/other.png"] = pictureOf(0xFF);
    isAway = false;
    frames(5 * 60);
    EXPECT_TRUE(other->isReady()) << "the host is back";
}
