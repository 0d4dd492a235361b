#include "corelib/GameCookie.h"
#include "display/FrameClock.h"
#include "game/audio/AudioController.h"
#include "game/audio/MusicManager.h"
#include "game/audio/SoundsManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "platform/Files.h"
#include "platform/HttpServer.h"
#include "platform/LocalStore.h"
#include "platform/audio/Audio.h"
#include "platform/formats/Archive.h"
#include "proto/dictionary.pb.h"
#include "sandbox/Files.h"
#include "services/Configuration.h"
#include "services/InternetAccessTester.h"
#include "services/files/MobileFilesManager.h"
#include "tests/audio/WavFile.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace game::audio;
using corelib::GameCookie;
using game::dictionary::DictionariesManager;

namespace {

/// No device: the test hears what the mixer makes. Each sound and each piece of music has a level of its own.
class GameAudioTest : public testing::Test {
protected:
    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    std::string folder = testing::TempDir() + "game_audio_" + std::to_string(getpid());
    proto::main::DictionaryData data;

    GameAudioTest() {
        setenv("SDL_AUDIODRIVER", "none", 1);
        std::filesystem::create_directories(folder + "/storage");
        platform::Files::setRoots(folder, folder + "/storage");
        platform::LocalStore::getInstance().reload();
        services::MobileFilesManager::init();
        auto& parameter = *data.add_parameters();
        parameter.set_pname("auth.nick_regexp");
        parameter.set_pvalue("^[a-z]{3,16}$");
    }
    ~GameAudioTest() override {
        MusicManager::getInstance().stopMusic();
        services::FilesManager::destroyInstance();
        services::InternetAccessTester::destroyInstance();
        std::filesystem::remove_all(folder);
    }

    std::string addFile(const std::string& name, double seconds, int16_t level) {
        tests::writeWav(folder + "/storage/" + name, seconds, level);
        return R"({"u":")" + name + R"(","v":1})";
    }
    void addSound(const std::string& name, int16_t level) {
        auto& sound = *data.add_sounds();
        sound.set_sound_id(uint32_t(data.sounds_size()));
        sound.set_title(name);
        sound.set_sound(addFile(name, 1, level));
    }
    void addPlaylist(const std::string& name, int type, double seconds, int16_t level) {
        static uint32_t id = 0; // The manager outlives a test and keeps its tracks.
        ++id;
        auto& track = *data.add_music_tracks();
        track.set_track_id(id);
        track.set_sound(addFile(name, seconds, level));
        auto& playlist = *data.add_music_playlists();
        playlist.set_list_id(id);
        playlist.set_title(name);
        playlist.add_tracks(id);
        playlist.set_type(uint32_t(type));
    }
    /// Only its host has it from now on.
    std::string takeAway(const std::string& name) {
        const std::string bytes = sandbox::readFile(folder + "/storage/" + name);
        std::filesystem::remove(folder + "/storage/" + name);
        return bytes;
    }
    static void fetchFrom(const platform::HttpServer& host) {
        auto& configuration = services::Configuration::getInstance();
        configuration.processConfig("<any><content><static>" + host.address() + "</static></content></any>");
        configuration.init();
    }
    void start() {
        const auto reading = proto::Dictionary::read(platform::deflateZlib(data.SerializePartialAsString()));
        DictionariesManager::getInstance().setDictionary(reading.dictionary, "en");
        SoundsManager::getInstance().init();
        MusicManager::getInstance().init();
        loop.settle();
    }
    void run(double seconds) {
        for (double passed = 0; passed < seconds - 0.001; passed += 0.1) {
            loop.advance(100);
            display::FrameClock::application().advance(0.1);
        }
    }
    /// The last of what is heard within the next moments.
    int hear(double seconds = 0.02) {
        std::vector<int16_t> out(size_t(seconds * platform::Recording::RATE) * platform::Recording::CHANNELS);
        platform::Audio::current().mixer()->mix(out.data(), out.size() / platform::Recording::CHANNELS);
        return out.back();
    }
};

TEST_F(GameAudioTest, soundsPlayOnceTheyAreThere) {
    for (const auto& [name, level] : std::map<std::string, int16_t>{{"a", 1}, {"b", 10}, {"c", 100}, {"d", 1000}})
        addSound(name, level);
    start();
    auto& sounds = SoundsManager::getInstance();
    sounds.preloadSoundEffects({"a", "b", "c", "unknown", ""});
    sounds.playSoundEffect("d");
    sounds.playSoundEffect("b");
    sounds.playSoundEffect("b");
    loop.settle();
    EXPECT_EQ(hear(), 1010) << "each once, and only those that were asked for";
    sounds.stopSoundEffect("d");
    EXPECT_EQ(hear(), 10);

    AudioController::setSoundEnabled(false);
    sounds.playSoundEffect("a");
    EXPECT_EQ(hear(), 10);
    AudioController::setSoundEnabled(true);
    EXPECT_EQ(hear(), 10) << "what was asked for in silence is forgotten";
    sounds.playSoundEffect("a");
    EXPECT_EQ(hear(), 11);
}

TEST_F(GameAudioTest, whatIsDamagedInTheStorageIsFetchedAnew) {
    addSound("broken", 100);
    addPlaylist("brokenMusic", 1, 20, 1000);
    std::map<std::string, std::string> files;
    for (const std::string name : {"broken", "brokenMusic"}) {
        const std::string path = folder + "/storage/" + name;
        files["/" + name] = sandbox::readFile(path);
        std::ofstream(path, std::ios::binary) << std::string(5000, 'x');
    }
    const auto host = platform::create<platform::HttpServer>(
        0, [&](const auto& exchange) { exchange->answer(200, files.at(exchange->path)); });
    fetchFrom(*host);

    start();
    SoundsManager::getInstance().playSoundEffect("broken");
    MusicManager::getInstance().playPlaylist("brokenMusic");
    loop.settle();
    EXPECT_EQ(hear(), 1000) << "a sound that comes too late is not played";
    SoundsManager::getInstance().playSoundEffect("broken");
    EXPECT_EQ(hear(), 1100);
}

/// On Android the next program may begin in the same process.
TEST_F(GameAudioTest, theNextProgramHearsWhatTheLastOneWasFetching) {
    addSound("late", 100);
    const std::string path = folder + "/storage/late";
    std::filesystem::rename(path, path + ".away");
    const auto host = platform::create<platform::HttpServer>(0, [](const auto&) {});
    fetchFrom(*host);
    start();
    SoundsManager::getInstance().preload("late");
    loop.settle();
    services::FilesManager::destroyInstance();

    std::filesystem::rename(path + ".away", path);
    services::MobileFilesManager::init();
    start();
    SoundsManager::getInstance().playSoundEffect("late");
    loop.settle();
    EXPECT_EQ(hear(), 100);
}

TEST_F(GameAudioTest, theNextProgramPlaysTheSameMusicAnew) {
    addPlaylist("islands", 1, 60, 100);
    {
        const platform::Loop former{clock};
        start();
        MusicManager::getInstance().playPlaylist("islands");
        platform::Loop::current().settle();
        EXPECT_EQ(hear(), 100);
    }
    start();
    MusicManager::getInstance().playPlaylist("islands");
    loop.settle();
    EXPECT_EQ(hear(), 100);
}

TEST_F(GameAudioTest, musicGoesOnUntilTheNextPieceIsThere) {
    addPlaylist("here", 1, 60, 100);
    addPlaylist("far", 1, 10, 1000);
    const std::string bytes = takeAway("far");
    std::shared_ptr<platform::HttpExchange> asked;
    const auto host = platform::create<platform::HttpServer>(0, [&](const auto& exchange) { asked = exchange; });
    fetchFrom(*host);
    start();
    auto& music = MusicManager::getInstance();
    music.playPlaylist("here");
    loop.settle();
    music.playPlaylist("far");
    run(2);
    EXPECT_EQ(hear(), 100);
    music.playPlaylist("here");
    run(1);
    EXPECT_EQ(hear(), 100) << "back before the other one had come";
    music.playPlaylist("far");
    run(1);
    ASSERT_TRUE(asked);
    asked->answer(200, bytes);
    EXPECT_TRUE(loop.turnUntil([&] { return hear() == 1000; })) << "alone: the old one has gone";
}

TEST_F(GameAudioTest, aPieceThatDidNotComeIsFetchedWhenItIsPlayedAgain) {
    addPlaylist("home", 1, 60, 100);
    addPlaylist("duel", 1, 60, 1000);
    const std::string bytes = takeAway("home");
    int refusals = 0;
    const auto host = platform::create<platform::HttpServer>(0, [&](const auto& exchange) {
        const bool isRefused = exchange->path == "/home" && refusals < 3;
        refusals += isRefused;
        exchange->answer(isRefused ? 503 : 200, bytes);
    });
    fetchFrom(*host);
    start();
    auto& music = MusicManager::getInstance();
    music.playPlaylist("home");
    EXPECT_TRUE(loop.turnUntil([&] { return refusals == 3; }));
    music.playPlaylist("duel");
    EXPECT_TRUE(loop.turnUntil([&] { return hear() == 1000; }));
    music.playPlaylist("home");
    EXPECT_TRUE(loop.turnUntil([&] { return hear() == 100; }));
}

TEST_F(GameAudioTest, switchesAreKeptAndReadFromFormerVolumes) {
    const auto readWith = [&](const char* key, const corelib::Value& value) {
        GameCookie::setValue("musicEnabled", nullptr, GameCookie::SCOPE_SETTINGS);
        GameCookie::setValue("musicVolume", nullptr, GameCookie::SCOPE_SETTINGS);
        GameCookie::setValue(key, value, GameCookie::SCOPE_SETTINGS);
        AudioController::initMusic(nullptr);
        return AudioController::getMusicEnabled();
    };
    EXPECT_TRUE(readWith("musicVolume", nullptr)) << "a new player hears music";
    EXPECT_TRUE(readWith("musicVolume", 0.5));
    EXPECT_FALSE(readWith("musicVolume", 0.49));
    EXPECT_TRUE(readWith("musicVolume", -0.2));
    EXPECT_TRUE(readWith("musicEnabled", "false")) << "no Boolean";
    EXPECT_FALSE(readWith("musicEnabled", false));
    EXPECT_EQ(GameCookie::getObject("musicEnabled", GameCookie::SCOPE_SETTINGS).toString(), "false");
}

TEST_F(GameAudioTest, musicFadesBeginsAgainAndWaitsInTheBackground) {
    addPlaylist("home", 1, 20, 100);
    addPlaylist("duel", 2, 20, 1000);
    for (const int type : {1, 2}) {
        auto& record = *data.add_music_playlist_types();
        record.set_type(uint32_t(type));
        record.set_is_cycled(true);
        record.set_crossfade_tracks_one_pl(1);
        record.set_crossfade_other_pl_type(2);
        record.set_crossfade_same_pl_type(4);
    }
    start();
    auto& music = MusicManager::getInstance();
    music.playPlaylist("home");
    loop.settle();
    run(0.5);
    EXPECT_NEAR(hear(), 50, 1);
    run(0.5);
    EXPECT_NEAR(hear(), 100, 1);

    AudioController::setAllowAudio(false);
    EXPECT_EQ(hear(), 0);
    run(60);
    AudioController::setAllowAudio(true);
    loop.settle();
    EXPECT_EQ(hear(), 100) << "at once, from where it was";

    // It began a second before the silence: its repeat comes four seconds before its end, 15 seconds from now.
    hear(14.5);
    run(15);
    run(2);
    hear(2);
    EXPECT_NEAR(hear(), 100, 2) << "one half of the old and one of the new";
    run(2);
    hear(4);
    EXPECT_NEAR(hear(), 100, 1) << "the new one alone, long after the old one's end";

    music.playPlaylist("nowhere");
    music.playPlaylist("duel");
    loop.settle();
    run(1);
    EXPECT_NEAR(hear(), 550, 5);
    run(1);
    EXPECT_NEAR(hear(), 1000, 1);
    AudioController::setMusicEnabled(false);
    EXPECT_EQ(hear(), 0);
    AudioController::setMusicEnabled(true);
}

} // namespace
