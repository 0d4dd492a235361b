#pragma once

#include "platform/Loop.h"
#include "platform/Timer.h"
#include "platform/audio/Mixer.h"

#include <future>

namespace platform {

/// What the player hears. Without a device that can play it is silent, and nobody else needs to know.
class Audio {
public:
    /// Of the present loop, and gone with it.
    static Audio& current() { return *Loop::current().service<Audio>(); }
    explicit Audio(Loop&);
    ~Audio();

    bool isSupported() const { return _device != 0; }
    /// Whoever plays may outlive the device.
    const std::shared_ptr<Mixer>& mixer() const { return _mixer; }
    /// All that plays waits where it is.
    void setPaused(bool isPaused);

    struct Loaded {
        std::shared_ptr<const Recording> recording;
        std::string error = {}; ///< Why there is none.
    };
    /// Giving up the handle ends the waiting.
    [[nodiscard]] static Loop::Registration load(const std::string& path, std::function<void(Loaded)> loaded);

private:
    static uint32_t open(Mixer& mixer);
    static uint32_t replace(uint32_t lost, const std::shared_ptr<Mixer>& mixer);
    void watch();
    void takeSuccessor();

    std::shared_ptr<Mixer> _mixer = std::make_shared<Mixer>();
    uint32_t _device = 0;
    std::future<uint32_t> _successor; ///< Of a lost device, while it opens.
    Timer _watch;
    int64_t _lastPlaying = 0;
    int64_t _nextTry = 0;
};

} // namespace platform
