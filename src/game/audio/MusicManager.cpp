#include "game/audio/MusicManager.h"

#include "corelib/Logger.h"
#include "game/assets/AssetLink.h"
#include "game/audio/AudioController.h"
#include "game/dictionary/DictionariesManager.h"
#include "platform/Random.h"
#include "proto/dictionary/media.pb.h"

namespace game::audio {

using corelib::Logger;

MusicManager& MusicManager::getInstance() {
    static const auto instance = platform::create<MusicManager>();
    return *instance;
}

void MusicManager::init() {
    AudioController::initMusic({this, &MusicManager::handleAllowed});
}

void MusicManager::handleAllowed(bool isAllowed) {
    if (isAllowed)
        playNextTrack();
    else
        stopMusic();
}

void MusicManager::playPlaylist(const std::string& playlistName) {
    Logger::logInfo(this,
        "playPlaylist: " + playlistName + ", musicEnabled:" + (AudioController::isMusicAllowed() ? "true" : "false"));
    const auto playlist = dic().getMusicPlaylist(playlistName);
    if (!playlist || playlist->tracks().empty() || (_playlist && _playlist->list_id() == playlist->list_id()))
        return;
    _playlist = playlist;
    const auto type = dic().getMusicPlaylistType(int(playlist->type()));
    const bool isOtherType = _currentTrack && _currentTrack->playListType() != int(playlist->type());
    _changePlayListsFadeTime = !type         ? 0
                               : isOtherType ? type->crossfade_other_pl_type()
                                             : type->crossfade_tracks_one_pl();
    _relayTrackCrossFadeTime = type ? type->crossfade_same_pl_type() : 0;
    playNextTrack();
}

void MusicManager::playNextTrack() {
    if (!AudioController::isMusicAllowed() || !_playlist)
        return;
    if (_currentTrack && _currentTrack->playListId() == int(_playlist->list_id())) {
        _currentTrack->play(0, _relayTrackCrossFadeTime); // On from where it was cut off.
        return;
    }
    if (_currentTrack)
        _currentTrack->stop(_changePlayListsFadeTime);
    const int trackId = int(_playlist->tracks(platform::Random::below(_playlist->tracks_size())));
    _currentTrack = _tracksById[trackId];
    if (!_currentTrack) {
        const auto record = dic().getMusicTrack(trackId);
        const auto link = record ? assets::AssetLink::parse(record->sound()) : std::nullopt;
        if (!link) {
            Logger::logError(this, "Music track is empty for: " + std::to_string(trackId));
            return;
        }
        _currentTrack = _tracksById[trackId] =
            platform::create<MusicTrack>(*link, int(_playlist->list_id()), int(_playlist->type()));
    }
    _currentTrack->play(_changePlayListsFadeTime, _relayTrackCrossFadeTime);
}

void MusicManager::stopMusic() {
    Logger::logInfo(this, "stopMusic()");
    for (const auto& [id, track] : _tracksById)
        if (track)
            track->stop(0);
}

} // namespace game::audio
