#include "game/core/Waiting.h"

#include "game/core/Core.h"
#include "game/core/GameManagersController.h"
#include "toolkit/utils/Patience.h"

namespace game::core {

namespace {

constexpr double SECONDS_TO_TELL = 1; ///< Whatever was lost.

} // namespace

void Waiting::lock() {
    _lock = Core::game().inputLocks().lock(true);
    _silence.stop();
    _patience.reset();
}

void Waiting::end() {
    _lock.release();
    _silence.stop();
    _patience.reset();
}

void Waiting::begin(Handler givenUp, double seconds) {
    lock();
    listen(givenUp, seconds, false);
}

void Waiting::listen(const Handler& givenUp, double seconds, bool isAskedAnew) {
    _silence = display::FrameClock::game().delayCall(
        [=, this] {
            const bool isSilent = !Core::connection().areAnswersAwaited();
            if (isSilent && isAskedAnew) {
                giveUp(givenUp);
                return;
            }
            listen(givenUp, SECONDS_TO_TELL, isSilent || isAskedAnew);
            if (isSilent)
                GameManagersController::getInstance().refresh();
        },
        seconds);
}

void Waiting::beginForFiles(Handler givenUp) {
    lock();
    _patience = platform::create<toolkit::Patience>();
    _patience->start([this, givenUp = std::move(givenUp)] { giveUp(givenUp); });
}

void Waiting::giveUp(Handler givenUp) {
    end();
    givenUp();
}

} // namespace game::core
