#include "game/audio/MusicTrack.h"

#include "display/Tween.h"
#include "platform/audio/Audio.h"

#include <algorithm>

namespace game::audio {

using display::FrameClock;
using platform::Audio;
using platform::Recording;

/// The recording as it plays once.
class MusicTrack::Player : public platform::Object {
public:
    double volume() const { return _volume; }
    void setVolume(double volume) { _mixer->setVolume(_voice, _volume = volume); }
    int position() const { return _from + int(platform::Loop::current().now() - _startedAt); }

    // Music goes on from one session into the next: its fades are no matter of the game's clock.
    void fadeTo(double volume, double seconds, platform::Callback<void()> complete = {}) {
        FrameClock::application().removeTweens(this);
        if (seconds < MIN_FADE_TIME) {
            setVolume(volume);
            complete();
            return;
        }
        FrameClock::application()
            .tween(this, seconds)
            .animate(&Player::volume, &Player::setVolume, volume)
            .onComplete(std::move(complete));
    }

protected:
    Player(std::shared_ptr<const Recording> recording, int from)
        : _mixer(Audio::current().mixer()), _voice(_mixer->play(std::move(recording), 0, from)), _from(from) {}
    void destroy() override { _mixer->stop(_voice); }

private:
    std::shared_ptr<platform::Mixer> _mixer;
    int _voice;
    double _volume = 0;
    int _from;
    int64_t _startedAt = platform::Loop::current().now();
};

void MusicTrack::play(double fadeInTime, double replayCrossFadeTime, const platform::Callback<void()>& begun) {
    stop(fadeInTime);
    _replayCrossFadeTime = replayCrossFadeTime;
    _file->load(whileAlive([this, fadeInTime, begun](const std::shared_ptr<const Recording>& recording) {
        _recording = recording;
        if (!_recording)
            return;
        start(fadeInTime);
        begun();
    }));
}

void MusicTrack::start(double fadeInTime) {
    _player = platform::create<Player>(_recording, _playPosition);
    _player->fadeTo(1, fadeInTime);
    const int left = _recording->milliseconds() - _playPosition;
    _playPosition = 0;
    // A piece shorter than its fades begins anew when it has come in.
    _replay.start(int(std::max(left - _replayCrossFadeTime * 1000, fadeInTime * 1000)), {this, &MusicTrack::replay});
}

void MusicTrack::replay() {
    fadeOut(_replayCrossFadeTime);
    start(_replayCrossFadeTime);
}

void MusicTrack::stop(double fadeOutTime) {
    _file->cancel();
    _replay.stop();
    if (!_player)
        return;
    _playPosition = fadeOutTime < MIN_FADE_TIME ? _player->position() : 0;
    fadeOut(fadeOutTime);
    _recording = nullptr;
}

void MusicTrack::fadeOut(double seconds) {
    const auto player = std::exchange(_player, nullptr);
    player->fadeTo(0, seconds, [player] { player->dispose(); }); // Held by its fade alone.
}

} // namespace game::audio
