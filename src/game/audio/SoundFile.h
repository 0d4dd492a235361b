#pragma once

#include "game/assets/AssetLink.h"
#include "platform/audio/Audio.h"
#include "services/files/IFilesManager.h"

namespace game::audio {

/// A recording in the storage. One that can't be played has not come yet, or lies damaged there, where nobody would
/// ever look at it again: it is fetched, once.
class SoundFile : public platform::Object {
public:
    /// Null when it can't be played. Should it be fetched anew later on, it comes a second time.
    using Handler = platform::Callback<void(const std::shared_ptr<const platform::Recording>& recording)>;
    void load(Handler handler);
    /// Nobody is told any more.
    void cancel();

protected:
    /// So urgently it is fetched when it is missing.
    SoundFile(const assets::AssetLink& link, services::Urgency urgency) : _url(link.url()), _urgency(urgency) {}
    void destroy() override { cancel(); }

private:
    void read();
    void fetchAnew();

    std::string _url;
    services::Urgency _urgency;
    Handler _handler;
    platform::Loop::Registration _reading;
    bool _isFetchedAnew = false;
};

} // namespace game::audio
