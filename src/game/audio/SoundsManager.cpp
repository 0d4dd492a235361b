#include "game/audio/SoundsManager.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "game/assets/AssetLink.h"
#include "game/audio/AudioController.h"
#include "game/audio/SoundFile.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/media.pb.h"

namespace game::audio {

using corelib::Logger;
using platform::Audio;
using platform::Recording;

struct SoundsManager::Sound {
    std::shared_ptr<SoundFile> file;
    bool isLoaded = false; ///< Successfully or not.
    bool autoPlayAfterLoad = false;
    std::shared_ptr<const Recording> recording;
    int voice = 0;

    void play() {
        if (recording)
            voice = Audio::current().mixer()->play(recording);
        else
            autoPlayAfterLoad = !isLoaded;
    }
};

SoundsManager& SoundsManager::getInstance() {
    static const auto instance = platform::create<SoundsManager>();
    return *instance;
}

void SoundsManager::init() {
    AudioController::initSound({this, &SoundsManager::handleAllowed});
    corelib::DebugCommand::registerCallback("sound", whileAlive([this](const corelib::Console::Arguments& words) {
        if (words.size() == 2 && words[0] == "play")
            playSoundEffect(words[1]);
        else if (words.size() == 1 && words[0] == "stats")
            Logger::logInfo(this, std::string("soundEnabled: ") +
                                      (AudioController::isSoundAllowed() ? "true" : "false") +
                                      ", isLoading: " + (_loading ? "true" : "false") +
                                      ", queueLength: " + std::to_string(_waiting.size()));
        else
            return false;
        return true;
    }));
    // What an ended program was still fetching went with it: the next one asks anew.
    _loading.reset();
    _waiting.clear();
    std::erase_if(_soundsByKey, [](const auto& known) { return !known.second->recording; });
}

bool SoundsManager::isKeyValid(const std::string& soundKey, const char* caller) const {
    if (soundKey.empty())
        Logger::logError(this, std::string("Sound key is empty at ") + caller + "()");
    return !soundKey.empty();
}

std::shared_ptr<SoundsManager::Sound> SoundsManager::create(const std::string& soundKey) {
    const auto record = dic().getSound(soundKey);
    const auto link = record ? assets::AssetLink::parse(record->sound()) : std::nullopt;
    if (!link) {
        Logger::logError(this, "No dict for sound: " + soundKey);
        return nullptr;
    }
    const auto sound = std::make_shared<Sound>();
    sound->file = platform::create<SoundFile>(*link, services::Urgency::IDLE);
    _soundsByKey.emplace(soundKey, sound);
    return sound;
}

void SoundsManager::preloadSoundEffects(const std::vector<std::string>& soundKeys) {
    for (const auto& key : soundKeys)
        preload(key);
}

void SoundsManager::preload(const std::string& soundKey) {
    if (!isKeyValid(soundKey, "preload") || _soundsByKey.contains(soundKey))
        return;
    if (const auto sound = create(soundKey)) {
        _waiting.push_back(sound);
        loadNext();
    }
}

void SoundsManager::playSoundEffect(const std::string& soundKey) {
    if (!isKeyValid(soundKey, "playSoundEffect"))
        return;
    Logger::logInfo(this, "playSoundEffect() soundKey: " + soundKey);
    if (!AudioController::isSoundAllowed())
        return;
    if (const auto known = _soundsByKey.find(soundKey); known != _soundsByKey.end()) {
        known->second->play();
    } else if (const auto sound = create(soundKey)) {
        sound->play();
        _waiting.push_front(sound);
        loadNext();
    }
}

void SoundsManager::stopSoundEffect(const std::string& soundKey) {
    Logger::logInfo(this, "stopSoundEffect(), soundName:" + soundKey);
    if (const auto sound = _soundsByKey.find(soundKey); sound != _soundsByKey.end())
        Audio::current().mixer()->stop(sound->second->voice);
}

void SoundsManager::loadNext() {
    if (_loading || _waiting.empty() || !AudioController::isSoundAllowed())
        return;
    _loading = _waiting.front();
    // Weakly: the file keeps the handler until the recording has come, and belongs to the sound.
    _loading->file->load(
        whileAlive([this, loading = std::weak_ptr(_loading)](const std::shared_ptr<const Recording>& recording) {
            if (const auto sound = loading.lock()) {
                sound->recording = recording;
                handleLoaded(sound);
            }
        }));
}

void SoundsManager::handleLoaded(const std::shared_ptr<Sound>& sound) {
    sound->isLoaded = true;
    if (_loading == sound) // Else it has been fetched anew meanwhile.
        _loading.reset();
    std::erase(_waiting, sound); // Others may have come before it meanwhile.
    if (std::exchange(sound->autoPlayAfterLoad, false) && AudioController::isSoundAllowed())
        sound->play();
    loadNext();
}

void SoundsManager::handleAllowed(bool isAllowed) {
    if (isAllowed)
        loadNext();
    else
        for (const auto& sound : _waiting)
            sound->autoPlayAfterLoad = false;
}

} // namespace game::audio
