#include "game/audio/MusicManager.h"

#include "corelib/Logger.h"
#include "game/assets/AssetLink.h"
#include "game/audio/AudioController.h"
#include "game/dictionary/DictionariesManager.h"
#include "platform/Random.h"
#include "platform/audio/Audio.h"
#include "proto/dictionary/media.pb.h"

namespace game::audio {

using corelib::Logger;

MusicManager& MusicManager::getInstance() {
    static const auto instance = platform::create<MusicManager>();
    return *instance;
}

void MusicManager::init() {
    // What an ended program played went with it: the next one in its process asks for the same and has to hear it.
    if (const auto& mixer = platform::Audio::current().mixer(); _mixer.lock() != mixer) {
        stopMusic();
        _mixer = mixer;
        _playlist.reset();
        _currentTrack.reset();
        _tracksById.clear();
    }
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
    const auto isWanted = [this](const std::shared_ptr<MusicTrack>& track) {
        return track && track->playListId() == int(_playlist->list_id());
    };
    if (isWanted(_currentTrack)) {
        _currentTrack->play(0, _relayTrackCrossFadeTime); // On from where it was cut off.
        return;
    }
    if (_currentTrack && _currentTrack->isHeard())
        _formerTrack = _currentTrack;
    else if (_currentTrack)
        _currentTrack->stop(0); // Its file had not come yet.
    _currentTrack = isWanted(_formerTrack) ? _formerTrack : drawTrack();
    if (_currentTrack == _formerTrack)
        _formerTrack.reset(); // It goes on.
    else if (_currentTrack)
        _currentTrack->play(_changePlayListsFadeTime, _relayTrackCrossFadeTime, whileAlive([this] {
            if (const auto former = std::exchange(_formerTrack, nullptr))
                former->stop(_changePlayListsFadeTime);
        }));
}

std::shared_ptr<MusicTrack> MusicManager::drawTrack() {
    const int trackId = int(_playlist->tracks(platform::Random::below(_playlist->tracks_size())));
    auto& track = _tracksById[trackId];
    if (track)
        return track;
    const auto record = dic().getMusicTrack(trackId);
    const auto link = record ? assets::AssetLink::parse(record->sound()) : std::nullopt;
    if (link)
        track = platform::create<MusicTrack>(*link, int(_playlist->list_id()), int(_playlist->type()));
    else
        Logger::logError(this, "Music track is empty for: " + std::to_string(trackId));
    return track;
}

void MusicManager::stopMusic() {
    Logger::logInfo(this, "stopMusic()");
    _formerTrack.reset();
    for (const auto& [id, track] : _tracksById)
        if (track)
            track->stop(0);
}

} // namespace game::audio
