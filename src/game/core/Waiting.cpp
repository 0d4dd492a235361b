#include "game/core/Waiting.h"

#include "game/core/Core.h"
#include "toolkit/utils/Patience.h"

namespace game::core {

void Waiting::begin() {
    _lock = Core::game().inputLocks().lock(true);
    _limit.stop();
    _patience.reset();
}

void Waiting::end() {
    _lock.release();
    _limit.stop();
    _patience.reset();
}

void Waiting::beginForPictures(Handler givenUp) {
    begin();
    _patience = platform::create<toolkit::Patience>();
    _patience->start([this, givenUp = std::move(givenUp)] { giveUp(givenUp); });
}

void Waiting::endAfter(double seconds, Handler givenUp) {
    if (!_lock)
        return;
    _limit.stop();
    _limit = display::FrameClock::game().delayCall([this, givenUp = std::move(givenUp)] { giveUp(givenUp); }, seconds);
}

void Waiting::giveUp(const Handler& givenUp) {
    end();
    givenUp();
}

} // namespace game::core
