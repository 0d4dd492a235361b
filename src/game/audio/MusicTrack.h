#pragma once

#include "game/audio/SoundFile.h"
#include "platform/Timer.h"

#include <memory>
#include <string>

namespace game::audio {

/// A piece of music that begins again shortly before its end, until it is stopped. Cut off, it remembers where.
class MusicTrack : public platform::Object {
public:
    /// Shorter fades are none.
    static constexpr double MIN_FADE_TIME = 0.01;

    /// What it was first played for.
    int playListId() const { return _playListId; }
    int playListType() const { return _playListType; }

    // All in seconds.
    /// The callback comes when it is heard: its file may still have to be fetched.
    void play(double fadeInTime, double replayCrossFadeTime, const platform::Callback<void()>& begun = {});
    void stop(double fadeOutTime);
    bool isHeard() const { return _player != nullptr; }

protected:
    MusicTrack(const assets::AssetLink& link, int playListId, int playListType)
        : _file(platform::create<SoundFile>(link, services::Urgency::NORMAL)), _playListId(playListId),
          _playListType(playListType) {}
    void destroy() override { stop(0); }

private:
    class Player;
    void start(double fadeInTime);
    void fadeOut(double seconds);
    void replay();

    std::shared_ptr<SoundFile> _file;
    int _playListId;
    int _playListType;

    double _replayCrossFadeTime = 0;
    int _playPosition = 0; ///< Milliseconds, where the next start begins.
    std::shared_ptr<const platform::Recording> _recording;
    std::shared_ptr<Player> _player;
    platform::Timer _replay;
};

} // namespace game::audio
