#include "platform/audio/Audio.h"

#include "platform/Workers.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <utility>

namespace platform {

namespace {

constexpr int64_t A_MINUTE = 60'000;

} // namespace

Audio::Audio(Loop&) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        setPaused(false);
}

Audio::~Audio() {
    setPaused(true);
    if (SDL_WasInit(SDL_INIT_AUDIO))
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

/// A device that is only told to pause goes on asking for silence, 43 times a second.
void Audio::setPaused(bool isPaused) {
    takeSuccessor();
    if (isPaused) {
        _watch.stop();
        SDL_CloseAudioDevice(std::exchange(_device, 0));
    } else if (!_device) {
        _device = open(*_mixer);
        _lastPlaying = _nextTry = Loop::current().now();
        if (_device)
            _watch.startRepeating(1000, [this] { watch(); });
    }
}

/// A sound server that began anew no longer knows us. It is tried again after as long as it was away.
void Audio::watch() {
    using namespace std::chrono_literals;
    if (_successor.valid() && _successor.wait_for(0s) != std::future_status::ready)
        return;
    const uint32_t former = _device;
    takeSuccessor();
    const int64_t now = Loop::current().now();
    if (_device != former || SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED) {
        _lastPlaying = _nextTry = now;
    } else if (now >= _nextTry) {
        _successor = std::async(std::launch::async, replace, _device, _mixer);
        _nextTry = now + std::min(now - _lastPlaying, A_MINUTE);
    }
}

void Audio::takeSuccessor() {
    if (_successor.valid())
        _device = _successor.get();
}

/// Takes several frames. Until there is another one, the lost device takes what plays and lets nobody hear it.
uint32_t Audio::replace(uint32_t lost, const std::shared_ptr<Mixer>& mixer) {
    const uint32_t device = open(*mixer);
    if (!device)
        return lost;
    SDL_CloseAudioDevice(lost);
    return device;
}

uint32_t Audio::open(Mixer& mixer) {
    SDL_AudioSpec wanted{};
    wanted.freq = Recording::RATE;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = Recording::CHANNELS;
    wanted.samples = 1024; // A touch and its sound belong together: 23 ms.
    wanted.userdata = &mixer;
    wanted.callback = [](void* user, uint8_t* out, int bytes) {
        static_cast<Mixer*>(user)->mix(
            reinterpret_cast<int16_t*>(out), size_t(bytes) / sizeof(int16_t) / Recording::CHANNELS);
    };
    const uint32_t device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device)
        SDL_PauseAudioDevice(device, 0);
    return device;
}

Loop::Registration Audio::load(const std::string& path, std::function<void(Loaded)> loaded) {
    return Workers::run<Loaded>(
        [path]() -> Loaded {
            try {
                return {std::make_shared<const Recording>(Recording::read(path))};
            } catch (const std::exception& error) {
                return {nullptr, error.what()};
            }
        },
        std::move(loaded));
}

} // namespace platform
