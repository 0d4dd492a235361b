#pragma once

#include "game/audio/MusicTrack.h"

#include <map>

namespace platform {
class Mixer;
}
namespace proto::main::dictionaryData {
class MusicPlaylist;
}

namespace game::audio {

/// The music behind it all: one piece of the playlist that was asked for last, drawn by lot.
class MusicManager : public platform::Object {
public:
    static MusicManager& getInstance();

    /// Once a session, when the dictionary is there.
    void init();
    /// By its name in the dictionary. One that is not there, or the same again, changes nothing.
    void playPlaylist(const std::string& playlistName);
    /// Cuts it off. The playlist stays chosen.
    void stopMusic();

protected:
    MusicManager() = default;

private:
    void playNextTrack();
    std::shared_ptr<MusicTrack> drawTrack();
    void handleAllowed(bool isAllowed);

    std::shared_ptr<const proto::main::dictionaryData::MusicPlaylist> _playlist;
    std::shared_ptr<MusicTrack> _currentTrack;
    std::shared_ptr<MusicTrack> _formerTrack; ///< Heard until the current one is.
    std::map<int, std::shared_ptr<MusicTrack>> _tracksById;
    std::weak_ptr<platform::Mixer> _mixer; ///< Of the program for which all this was made.
    double _changePlayListsFadeTime = 0;
    double _relayTrackCrossFadeTime = 0;
};

} // namespace game::audio
