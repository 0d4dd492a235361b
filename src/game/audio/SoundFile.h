#pragma once

#include "game/assets/AssetLink.h"
#include "platform/audio/Audio.h"

namespace game::audio {

/// A recording in the storage. One that can't be played may lie damaged there, where nobody would ever look at it
/// again: it is fetched anew, once.
class SoundFile : public platform::Object {
public:
    /// Null when it can't be played. Should it be fetched anew later on, it comes a second time.
    using Handler = platform::Callback<void(const std::shared_ptr<const platform::Recording>& recording)>;
    void load(Handler handler);
    /// Nobody is told any more.
    void cancel();

protected:
    explicit SoundFile(const assets::AssetLink& link) : _url(link.url()) {}
    void destroy() override { cancel(); }

private:
    void read();
    void fetchAnew();

    std::string _url;
    Handler _handler;
    platform::Loop::Registration _reading;
    bool _isFetchedAnew = false;
};

} // namespace game::audio
