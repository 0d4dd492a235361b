#include "platform/audio/Audio.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <atomic>

using namespace platform;

namespace {

// Of the desktop, which may end and begin anew at any time.
std::atomic<bool> isServerThere = true;
std::atomic<uint32_t> lastDevice = 0;
std::atomic<uint32_t> heardDevice = 0;
std::atomic<int> attempts = 0;

} // namespace

// The linker takes these before the library's.
extern "C" {

SDL_AudioDeviceID SDL_OpenAudioDevice(const char*, int, const SDL_AudioSpec*, SDL_AudioSpec*, int) {
    ++attempts;
    return isServerThere ? heardDevice = ++lastDevice : 0;
}
SDL_AudioStatus SDL_GetAudioDeviceStatus(SDL_AudioDeviceID device) {
    return device == heardDevice ? SDL_AUDIO_PLAYING : SDL_AUDIO_STOPPED;
}
void SDL_PauseAudioDevice(SDL_AudioDeviceID, int) {}
void SDL_CloseAudioDevice(SDL_AudioDeviceID device) {
    if (device == heardDevice)
        heardDevice = 0;
}
}

TEST(SoundServer, isFoundAgainWhenItBeganAnew) {
    Loop loop{std::make_shared<ManualClock>()};
    auto& audio = Audio::current();
    const auto passSeconds = [&](int count) {
        for (; count > 0; --count) {
            loop.advance(1000);
            audio.setPaused(false); // Waits for the device that is about to open.
        }
    };
    passSeconds(10);
    EXPECT_EQ(heardDevice, 1u);

    heardDevice = 0;
    passSeconds(1);
    EXPECT_EQ(heardDevice, 2u);

    heardDevice = 0;
    isServerThere = false;
    attempts = 0;
    passSeconds(3600);
    EXPECT_LT(attempts, 100) << "nobody asks each second for ever";
    isServerThere = true;
    passSeconds(60);
    EXPECT_EQ(heardDevice, 3u);

    heardDevice = 0;
    passSeconds(1);
    EXPECT_EQ(heardDevice, 4u) << "it was there in between";

    heardDevice = 0;
    audio.setPaused(true);
    attempts = 0;
    loop.advance(10'000);
    EXPECT_EQ(attempts, 0) << "in the background";
}
