#include "platform/Error.h"
#include "platform/audio/Mixer.h"
#include "tests/audio/WavFile.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace platform;
using testing::Each;

namespace {

class RecordingTest : public testing::Test {
protected:
    std::string folder = testing::TempDir() + "recordings_" + std::to_string(getpid());
    std::string path = folder + "/sound";

    RecordingTest() { std::filesystem::create_directories(folder); }
    ~RecordingTest() override { std::filesystem::remove_all(folder); }
};

TEST_F(RecordingTest, becomesWhatTheMixerTakes) {
    tests::writeWav(path, 2, 1000, 22050);
    const auto recording = Recording::read(path);
    EXPECT_NEAR(recording.milliseconds(), 2000, 2);
    // The resampler swings at both ends.
    const std::vector<int16_t> middle(recording.samples.begin() + 2000, recording.samples.end() - 2000);
    EXPECT_EQ(recording.samples.size(), recording.frames()) << "one channel stays one";
    EXPECT_THAT(middle, Each(testing::AllOf(testing::Ge(998), testing::Le(1002))));
}

TEST_F(RecordingTest, mayChangeItsFormOnTheWay) {
    // Frames of 1152 samples of silence: in stereo, in mono, at another rate.
    const auto frames = [](std::string header, size_t size, int count) {
        header.resize(size, '\0');
        std::string all;
        for (int i = 0; i < count; ++i)
            all += header;
        return all;
    };
    const auto recording = Recording::decode(frames("\xFF\xFB\x90\x04", 417, 50) + frames("\xFF\xFB\x90\xC4", 417, 50) +
                                             frames("\xFF\xFB\x98\xC4", 576, 50));
    EXPECT_EQ(recording.channels, 2);
    EXPECT_NEAR(recording.milliseconds(), (100 * 1152 / 44.1) + (50 * 1152 / 32), 100);
}

TEST_F(RecordingTest, whatIsNoneIsRefused) {
    tests::writeWav(folder + "/secret", 1, 1000);
    for (const std::string& content : {std::string(), std::string("RIFF"), std::string(5000, '\x7F'),
             // Playlists name other files.
             "#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXTINF:1,\n" + folder + "/secret\n#EXT-X-ENDLIST\n",
             "ffconcat version 1.0\nfile '" + folder + "/secret'\n"}) {
        std::ofstream(path, std::ios::binary) << content;
        EXPECT_THROW(Recording::read(path), Error) << content;
    }
    EXPECT_THROW(Recording::read(folder + "/none"), Error);
    for (const uint32_t rate : {0u, 1u, 999u, 400'001u, 2'000'000'000u}) {
        tests::writeWav(path, 0, 0, rate);
        std::ofstream(path, std::ios::binary | std::ios::app) << std::string(9000, '\1');
        EXPECT_THROW(Recording::read(path), Error) << rate;
    }
}

std::shared_ptr<const Recording> level(int16_t value, double seconds) {
    return std::make_shared<Recording>(
        Recording{std::vector<int16_t>(size_t(seconds * Recording::RATE) * Recording::CHANNELS, value)});
}

std::vector<int16_t> mix(Mixer& mixer, double seconds) {
    std::vector<int16_t> out(size_t(seconds * Recording::RATE) * Recording::CHANNELS);
    mixer.mix(out.data(), out.size() / Recording::CHANNELS);
    return out;
}

int largestStep(const std::vector<int16_t>& samples) {
    int largest = 0;
    for (size_t i = Recording::CHANNELS; i < samples.size(); ++i)
        largest = std::max(largest, std::abs(samples[i] - samples[i - Recording::CHANNELS]));
    return largest;
}

TEST(MixerTest, addsWhatPlaysAndEndsWithIt) {
    Mixer mixer;
    mixer.play(level(1000, 0.2));
    mixer.play(level(300, 0.1), 0.5);
    EXPECT_THAT(mix(mixer, 0.1), Each(1150));
    EXPECT_THAT(mix(mixer, 0.1), Each(1000));
    EXPECT_THAT(mix(mixer, 0.1), Each(0));
}

TEST(MixerTest, neverCutsOffWhatIsTooLoud) {
    Mixer mixer;
    int last = 0;
    for (int voices = 1; voices <= 32; ++voices) {
        mixer.play(level(-32768, 60));
        const int heard = mix(mixer, 0.001).back();
        EXPECT_LE(heard, last) << "turned over with " << voices;
        last = heard;
    }
    EXPECT_GT(last, -32700) << "at full scale it crackles";
}

TEST_F(RecordingTest, aLongOneIsDecodedWhileItPlays) {
    tests::writeWav(path, Recording::MAX_DECODED_SECONDS + 5, 1000, 22050);
    const auto recording = std::make_shared<const Recording>(Recording::read(path));
    EXPECT_TRUE(recording->samples.empty());
    EXPECT_NEAR(recording->milliseconds(), 15'000, 2);
    Mixer mixer;
    mixer.play(recording);
    mixer.play(recording, 1, 14'000);
    mix(mixer, 0.1);
    EXPECT_THAT(mix(mixer, 0.5), Each(testing::AllOf(testing::Ge(1990), testing::Le(2010))));
    mix(mixer, 0.6);
    EXPECT_THAT(mix(mixer, 13), Each(testing::AllOf(testing::Ge(995), testing::Le(1005)))) << "the later one is over";
    mix(mixer, 1);
    EXPECT_THAT(mix(mixer, 0.1), Each(0));
}

TEST(MixerTest, neverClicks) {
    Mixer mixer;
    const int voice = mixer.play(level(10000, 2), 1, 500);
    auto heard = mix(mixer, 0.1);
    EXPECT_EQ(heard.back(), 10000);
    EXPECT_LT(largestStep(heard), 50) << "begun in the middle";
    mixer.setVolume(voice, 0.2);
    heard = mix(mixer, 0.1);
    EXPECT_EQ(heard.back(), 2000);
    EXPECT_LT(largestStep(heard), 50);
    mixer.stop(voice);
    heard = mix(mixer, 0.1);
    EXPECT_EQ(heard.back(), 0);
    EXPECT_LT(largestStep(heard), 50);
}

TEST(MixerTest, whenFullTheOneNearestToItsEndGivesWay) {
    Mixer mixer;
    for (size_t i = 0; i < Mixer::MAX_VOICES; ++i)
        mixer.play(level(1, i == 3 ? 1 : 60));
    mixer.play(level(100, 60));
    EXPECT_THAT(mix(mixer, 0.1), Each(100 + int(Mixer::MAX_VOICES) - 1));
    EXPECT_THAT(mix(mixer, 2), Each(100 + int(Mixer::MAX_VOICES) - 1)) << "the short one is gone already";
}

} // namespace
