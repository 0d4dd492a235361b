#include "game/audio/SoundFile.h"

#include "corelib/Logger.h"
#include "services/files/MobileFilesManager.h"

namespace game::audio {

using platform::Audio;
using services::MobileFilesManager;

void SoundFile::load(Handler handler) {
    _handler = std::move(handler);
    read();
}

void SoundFile::cancel() {
    _handler = {};
    _reading.reset();
}

void SoundFile::read() {
    _reading =
        Audio::load(MobileFilesManager::getInstance().getFileFromStorage(_url), [this](const Audio::Loaded& loaded) {
            const auto handler = _handler;
            if (loaded.recording) {
                _handler = {};
            } else {
                corelib::Logger::logWarning(this, _url + ": " + loaded.error);
                fetchAnew();
            }
            handler(loaded.recording);
        });
}

void SoundFile::fetchAnew() {
    if (std::exchange(_isFetchedAnew, true))
        return;
    MobileFilesManager::removeFromStorage(_url);
    MobileFilesManager::getInstance().loadStaticFile(_url,
        {this,
            [this] {
                if (_handler)
                    read();
            }},
        {this, [this] { _isFetchedAnew = false; }}, _urgency);
}

} // namespace game::audio
