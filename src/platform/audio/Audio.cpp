#include "platform/audio/Audio.h"

#include "platform/Workers.h"

#include <SDL.h>

#include <utility>

namespace platform {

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
    if (isPaused) {
        _watch.stop();
        SDL_CloseAudioDevice(std::exchange(_device, 0));
    } else if (!_device) {
        open();
        if (_device)
            _watch.startRepeating(1000, [this] { openLost(); });
    }
}

/// A sound server that began anew no longer knows us.
void Audio::openLost() {
    if (SDL_GetAudioDeviceStatus(_device) != SDL_AUDIO_STOPPED)
        return;
    SDL_CloseAudioDevice(std::exchange(_device, 0));
    open();
}

void Audio::open() {
    SDL_AudioSpec wanted{};
    wanted.freq = Recording::RATE;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = Recording::CHANNELS;
    wanted.samples = 1024; // A touch and its sound belong together: 23 ms.
    wanted.userdata = _mixer.get();
    wanted.callback = [](void* mixer, uint8_t* out, int bytes) {
        static_cast<Mixer*>(mixer)->mix(
            reinterpret_cast<int16_t*>(out), size_t(bytes) / sizeof(int16_t) / Recording::CHANNELS);
    };
    _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (_device)
        SDL_PauseAudioDevice(_device, 0);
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
