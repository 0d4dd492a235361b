#include "display/BitmapFont.h"
#include "display/Texture.h"
#include "display/TextureAtlas.h"
#include "particles/SystemOptions.h"
#include "platform/audio/Decoder.h"
#include "platform/audio/Recording.h"
#include "platform/formats/Archive.h"
#include "platform/formats/Picture.h"
#include "sandbox/Files.h"
#include "skeleton/SkeletonData.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;
using sandbox::readFile;

namespace {

platform::Bitmap picture(const fs::path& file) {
    auto bitmap = platform::decodePicture(readFile(file));
    if (!bitmap)
        throw std::runtime_error("No picture: " + file.string());
    return std::move(*bitmap);
}

uint32_t colourAt(const platform::Bitmap& bitmap, double x, double y) {
    const uint8_t* pixel = bitmap.at(int(x), int(y));
    return uint32_t(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
}

/// The painter with lists of our own.
class ContentMaker : public testing::Test {
protected:
    ContentMaker() : folder(fs::temp_directory_path() / ("content_" + std::to_string(getpid()))) {
        fs::create_directories(folder / "lists/packed");
        for (const auto& entry : fs::directory_iterator(CONTENT_SOURCES))
            if (entry.path().extension() == ".cpp" || entry.path().extension() == ".h" ||
                (entry.is_directory() && entry.path().filename() != "packed"))
                fs::create_symlink(entry.path(), folder / "lists" / entry.path().filename());
        for (const char* name : {"files.list", "fonts.list", "records.list", "cards.list", "animations.list",
                 "sounds.list", "music.list", "shop.list", "ladder.list", "runes.list"})
            std::ofstream(folder / "lists" / name) << "# none\n";
    }
    ~ContentMaker() override { fs::remove_all(folder); }

    /// What the painter says; nothing when all went well.
    std::string make(const std::string& pictures, const std::string& animations = "") const {
        std::ofstream(folder / "lists/pictures.list") << pictures;
        std::ofstream(folder / "lists/animations.list") << animations;
        const std::string said = folder / "said";
        std::string command = limits;
        for (const fs::path& word : {fs::path(CONTENT_MAKER), folder / "lists", fs::path(CONTENT_PACKAGES),
                 fs::path(CONTENT_PAINTINGS), out("")})
            command += "'" + word.string() + "' ";
        command += "2> " + said;
        const bool hasSucceeded = std::system(command.c_str()) == 0;
        EXPECT_EQ(hasSucceeded, readFile(said).empty());
        return readFile(said);
    }
    fs::path out(const std::string& file) const { return folder / "out" / file; }

    fs::path folder;
    std::string limits; ///< Commands of the shell that the painter must live with.
};

TEST_F(ContentMaker, putsEachPictureWholeIntoTheAtlas) {
    std::string list;
    std::map<std::string, uint32_t> colours;
    for (int i = 0; i < 40; ++i) {
        const uint32_t colour = 0x102030 + uint32_t(i) * 0x050301;
        char line[100];
        std::snprintf(
            line, sizeof line, "common square.%d  plate %d %d 0 %06X\n", i, 10 + i * 7 % 90, 8 + i * 13 % 70, colour);
        list += line;
        colours["square." + std::to_string(i)] = colour;
    }
    ASSERT_EQ(make(list), "");

    const auto page = picture(out("static/assets/common/atlas.png"));
    const display::TextureAtlas atlas(
        display::Texture::empty(page.width, page.height), readFile(out("atlases/common.xml")));
    for (const auto& [name, colour] : colours) {
        const auto region = atlas.region(name);
        ASSERT_TRUE(region) << name;
        const auto area = region->region();
        for (const double x : {area.x + 1, area.x + area.width - 2})
            for (const double y : {area.y + 1, area.y + area.height - 2})
                EXPECT_EQ(colourAt(page, x, y), colour) << name;
    }
}

TEST_F(ContentMaker, makesOnlyWhatChanged) {
    const std::string first = "alone a.png  plate 20 20 4 FF0000\n";
    ASSERT_EQ(make(first + "alone b.png  plate 20 20 4 00FF00\nalone c.png  plate 9 9 0 0000FF\n"), "");
    const auto time = fs::last_write_time(out("static/assets/common/a.png"));
    const std::string artBefore = readFile(out("art.json"));

    ASSERT_EQ(make(first + "alone b.png  plate 20 20 4 FFFF00\n"), "");
    EXPECT_EQ(fs::last_write_time(out("static/assets/common/a.png")), time);
    EXPECT_EQ(colourAt(picture(out("static/assets/common/b.png")), 10, 10), 0xFFFF00u);
    EXPECT_FALSE(fs::exists(out("static/assets/common/c.png")));
    EXPECT_NE(readFile(out("art.json")), artBefore);
}

TEST_F(ContentMaker, whatTheDiskRefusesIsStillToBeMade) {
    std::ofstream(folder / "lists/sounds.list") << "good -18 bell A5 1 1\n";
    std::ofstream(folder / "lists/music.list") << "piece 120 bell 1 A4 B4\n";
    const std::string pictures = "alone a.png  island 300 300\nalone b.jpg  island 300 300\n";
    limits = "trap '' XFSZ; ulimit -f 4; "; // Kilobytes a file.
    EXPECT_THAT(make(pictures), testing::HasSubstr("File too large"));
    limits.clear();
    EXPECT_EQ(make(pictures), "");
    for (const char* file : {"common/a.png", "common/b.jpg", "sounds/good.ogg", "music/piece.ogg"})
        EXPECT_GT(fs::file_size(out("static/assets") / file), 4096u) << file;
}

TEST_F(ContentMaker, namesTheLineThatIsWrong) {
    const std::string good = "alone a.png  plate 20 20 4 FF0000\n";
    const std::pair<const char*, const char*> cases[] = {{"common x  emblem no-such-icon 50 gold", "no-such-icon"},
        {"common x  sculpture 50", "sculpture"}, {"common x  emblem padlock large gold", "large"},
        {"nowhere x  plate 9 9 0 FFFFFF", "nowhere"}, {"common x  emblem padlock", "missing"},
        {"common a.png  plate 9 9 0 FFFFFF", "another"}};
    for (const auto& [line, complaint] : cases)
        EXPECT_THAT(make(good + line + "\n"),
            testing::AllOf(testing::HasSubstr("pictures.list:2"), testing::HasSubstr(complaint)));
}

TEST_F(ContentMaker, tellsWhatIsWrongWithAnAnimation) {
    const std::string good = "all a  effect bones\n + state first 1\n + glow FF0000 | size=1>2\n";
    EXPECT_EQ(make("", good + "all b  like a FF0000->00FF00\n"), "");
    EXPECT_NE(readFile(out("static/assets/animations/a.zip")), readFile(out("static/assets/animations/b.zip")));

    const std::pair<const char*, const char*> cases[] = {{"all b  dance bones", "dance"},
        {"all b  effect stones\n + state one 1", "stones"}, {"all b  effect bones\n + glow FF0000 | size=1", "state"},
        {"all b  effect bones\n + state one 1\n + glow FF0000 | sise=1", "sise"}, {"all b  like c", "named c"},
        {"all b  like a FF0000=00FF00", "OLD->NEW"}, {"all b  figure bones no/body 100 FF0000", "no/body"}};
    for (const auto& [lines, complaint] : cases)
        EXPECT_THAT(make("", good + lines + "\n"),
            testing::AllOf(testing::HasSubstr("animations.list:4"), testing::HasSubstr(complaint)));
}

TEST_F(ContentMaker, refusesWhatNobodyWantsToHear) {
    const std::pair<const char*, const char*> sounds[] = {{"a -6 bell A5 1 1", "-24 and -12"},
        {"a -18 drum 60 0.5 1", "phone"}, {"a -18 lute A5 1 1", "lute"}, {"a -18 bell A5", "needs"}};
    for (const auto& [line, complaint] : sounds) {
        std::ofstream(folder / "lists/sounds.list") << "good -18 bell A5 1 1\n" << line << "\n";
        EXPECT_THAT(make(""), testing::AllOf(testing::HasSubstr("sounds.list:2"), testing::HasSubstr(complaint)));
    }
    std::ofstream(folder / "lists/sounds.list") << "# none\n";
    std::ofstream(folder / "lists/music.list") << "a 120 bell 1 [ A4 B4 ]2\na 120 harp 1 A4:3\n";
    EXPECT_THAT(make(""), testing::HasSubstr("lasts 3"));
}

/// What the game finds on a machine where all was made.
TEST(Content, musicEndsAsItBegins) {
    for (const auto& entry : fs::directory_iterator(CONTENT_FOLDER "/static/assets/music")) {
        platform::Decoder decoder(std::make_shared<const std::string>(readFile(entry.path())));
        std::vector<int16_t> samples;
        while (decoder.read(samples)) {
        }
        // As long as music.txt lets both be heard, less what the very end takes to fall silent.
        constexpr size_t BOTH = platform::Recording::RATE / 4;
        double difference = 0;
        double sound = 1;
        for (size_t i = 0; i < BOTH - 1000; ++i) {
            difference += std::abs(samples[i] - samples[samples.size() - BOTH + i]);
            sound += std::abs(samples[i]);
        }
        EXPECT_LT(difference / sound, 0.2) << entry.path();
    }
}

TEST(Content, hasFontsForBothLanguages) {
    const fs::path fonts = CONTENT_FOLDER "/app/assets/fonts/bitmap";
    int count = 0;
    for (const auto& entry : fs::recursive_directory_iterator(fonts)) {
        if (entry.path().extension() != ".fnt")
            continue;
        ++count;
        const auto page = picture(fs::path(entry.path()).replace_extension(".png"));
        const display::BitmapFont font(display::Texture::empty(page.width, page.height), readFile(entry.path()));
        for (const char32_t code : U"AZaz09ЁАЯёая«»№—…₽$%!?") {
            if (!code)
                continue;
            const auto* glyph = font.glyph(code);
            ASSERT_TRUE(glyph && (code == U'?' || glyph != font.glyph(U'?'))) << font.name() << " " << uint32_t(code);
            EXPECT_GT(glyph->area.width, 1) << font.name() << " " << uint32_t(code);
            EXPECT_GT(glyph->advance, glyph->area.width * 0.4) << font.name() << " " << uint32_t(code);
        }
        // Capitals stand on the base line.
        const auto* h = font.glyph(U'H');
        EXPECT_NEAR(h->offsetY + h->area.height, font.base(), font.size() * 0.1 + 1.6)
            << font.name(); // Outlines reach below it.
    }
    EXPECT_EQ(count, 9);
}

TEST(Content, namesEachFileThatTheDictionaryWillLeadTo) {
    const auto art = nlohmann::json::parse(readFile(CONTENT_FOLDER "/art.json"));
    std::string atlases;
    for (const auto& atlas : art.at("atlases"))
        atlases += atlas.at("path").get<std::string>() + atlas.at("description").get<std::string>();
    for (const auto& record : art.at("arts")) {
        const std::string file = record.at("u");
        const std::string region = "\"" + fs::path(file).stem().string() + "\"";
        const bool isInAtlas = atlases.find(region) != std::string::npos;
        EXPECT_NE(isInAtlas, fs::exists(fs::path(CONTENT_FOLDER "/static") / file)) << file;
    }
    for (const char* kind : {"sounds", "animations"})
        for (const auto& record : art.at(kind))
            EXPECT_GT(fs::file_size(fs::path(CONTENT_FOLDER "/static") / record.at("u").get<std::string>()), 1000u);
}

using States = std::vector<std::string>;

/// States that the views ask for.
const std::pair<const char*, States> STATES[] = {{"avatar.", {"idle", "hit", "cast"}},
    {"person.", {"idle", "hit", "cast"}}, {"pet.", {"active", "inactive", "active-inactive", "inactive-active"}},
    {"projectile.", {"moving", "collecting"}}, {"lasting.", {"begin", "loop", "end"}},
    {"cast.revenge", {"begin", "loop", "end"}}, // It strikes turns later.
    {"map.", {"open", "passed"}},
    {"combat.state_indicator", {"you_start", "you_loop", "you_end", "enemy_start", "enemy_loop", "enemy_end"}},
    {"combat.wait_indicator", {"wait_start", "wait_loop"}}, {"combat.right_stat_bg", {"stats_up", "stats_down"}},
    {"combat.shield", {"collect", "break"}}, {"tutorial_pointer", {"point_down", "point_up", "down", "up"}},
    {"waiting_screen", {"throbber_idle", "throbber_finish"}}};

using Files = std::map<std::string, std::string>;

Files unzipped(const std::string& bytes) {
    Files files;
    const auto archive = platform::ZipArchive::read(bytes).value();
    for (const auto& entry : archive.entries())
        files[entry.name] = entry.bytes;
    return files;
}

void expectParticles(const Files& files, const std::string& name) {
    const auto page = platform::decodePicture(files.at("texture.png"));
    ASSERT_TRUE(page) << name;
    const auto options =
        particles::SystemOptions::read(files.at("particle.pex"), display::Texture::empty(page->width, page->height));
    EXPECT_LE(options.maxParticles, 200) << name;
    EXPECT_GT(options.startParticleSize, 1) << name;
}

TEST(Content, movesAsTheGameReadsIt) {
    const auto art = nlohmann::json::parse(readFile(CONTENT_FOLDER "/art.json"));
    for (const auto& record : art.at("animations")) {
        const std::string name = record.at("name");
        const Files files = unzipped(readFile(fs::path(CONTENT_FOLDER "/static") / record.at("u").get<std::string>()));
        if (files.contains("particle.pex")) {
            expectParticles(files, name);
            continue;
        }
        const bool isArmature = files.contains("texture.json");
        const auto page = platform::decodePicture(files.at(isArmature ? "texture.png" : "skeleton.png"));
        const auto atlas = isArmature ? skeleton::Atlas::readJson(files.at("texture.json"))
                                      : skeleton::Atlas::readText(files.at("skeleton.atlas"));
        const auto data = skeleton::SkeletonData::read(files.at("skeleton.json"), atlas, page->width, page->height);
        EXPECT_THAT(data->complaints(), testing::IsEmpty()) << name;

        for (const auto& [beginning, states] : STATES) {
            if (name.starts_with(beginning)) {
                EXPECT_THAT(data->stateNames(), testing::ElementsAreArray(states)) << name;
            }
        }
        if (name.starts_with("cast.") || name.starts_with("field.") || name.starts_with("touch.")) {
            // The duel goes on from there.
            const auto events =
                nlohmann::json::parse(files.at("skeleton.json"))["animations"][data->stateNames()[0]]["events"];
            EXPECT_EQ(events.at(0).at("name"), "action") << name;
        }
        for (const auto& state : data->states())
            EXPECT_GT(state.duration, 0.1) << name << " " << state.name;
        for (const auto& bone : data->bones())
            if (bone.name.starts_with("$p:"))
                expectParticles(unzipped(files.at(bone.name.substr(3) + ".zip")), name);
    }
}

} // namespace
