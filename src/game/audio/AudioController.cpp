#include "game/audio/AudioController.h"

#include "corelib/GameCookie.h"
#include "corelib/Logger.h"
#include "corelib/StageProvider.h"
#include "platform/audio/Audio.h"

namespace game::audio {

using corelib::GameCookie;
using corelib::StageProvider;
using platform::Audio;

namespace {

bool isAudioAllowed = true;

struct Switch {
    const char* key;
    const char* formerKey; ///< There was a volume once; half of it and more means "on".
    bool isEnabled = false;
    AudioController::AllowedChanged changed;

    bool isAllowed() const { return isAudioAllowed && isEnabled; }

    void init(AudioController::AllowedChanged handler) {
        changed = std::move(handler);
        set(read());
    }
    bool read() const {
        const corelib::Value stored = GameCookie::getObject(key, GameCookie::SCOPE_SETTINGS);
        if (const bool* value = stored.boolean())
            return *value;
        const double volume = GameCookie::getNumber(formerKey, GameCookie::SCOPE_SETTINGS, 1);
        return !(volume >= 0 && volume < 0.5);
    }
    void set(bool value) {
        const bool wasAllowed = isAllowed();
        isEnabled = value;
        GameCookie::setValue(key, value, GameCookie::SCOPE_SETTINGS);
        if (isAllowed() != wasAllowed)
            changed(isAllowed());
    }
};

Switch music{.key = "musicEnabled", .formerKey = "musicVolume", .changed = {}};
Switch sound{.key = "soundEnabled", .formerKey = "soundVolume", .changed = {}};

} // namespace

void AudioController::init() {
    corelib::Logger::logInfo(corelib::LogSource::ofClass<AudioController>(),
        std::string("sound is supported: ") + (Audio::current().isSupported() ? "true" : "false"));
    setAllowAudio(StageProvider::isActive()); // The player may have left during the start.
    StageProvider::addCallbackForActivate([] { setAllowAudio(true); });
    StageProvider::addCallbackForDeactivate([] { setAllowAudio(false); });
}

void AudioController::setAllowAudio(bool isAllowed) {
    if (std::exchange(isAudioAllowed, isAllowed) == isAllowed)
        return;
    Audio::current().setPaused(!isAllowed);
    music.changed(music.isAllowed());
    sound.changed(sound.isAllowed());
}

void AudioController::initMusic(AllowedChanged handler) {
    music.init(std::move(handler));
}
bool AudioController::getMusicEnabled() {
    return music.isEnabled;
}
void AudioController::setMusicEnabled(bool isEnabled) {
    music.set(isEnabled);
}
bool AudioController::isMusicAllowed() {
    return music.isAllowed();
}

void AudioController::initSound(AllowedChanged handler) {
    sound.init(std::move(handler));
}
bool AudioController::getSoundEnabled() {
    return sound.isEnabled;
}
void AudioController::setSoundEnabled(bool isEnabled) {
    sound.set(isEnabled);
}
bool AudioController::isSoundAllowed() {
    return sound.isAllowed();
}

} // namespace game::audio
