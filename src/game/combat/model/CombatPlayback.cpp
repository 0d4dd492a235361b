#include "game/combat/model/CombatPlayback.h"

#include "corelib/Logger.h"
#include "display/DisplayObject.h"

namespace game::combat {

using corelib::Logger;

namespace {

constexpr double PATIENCE = 15; ///< Longer than anything takes to be shown.

} // namespace

void CombatPlayback::destroy() {
    _patience.stop();
    _playing = nullptr;
}

std::shared_ptr<ICombatView> CombatPlayback::view() const {
    const auto view = _view.lock();
    const auto* object = dynamic_cast<const platform::Object*>(view.get());
    return object && object->isDisposed() ? nullptr : view;
}

/// Another screen may lie above the duel.
bool CombatPlayback::isSeen() const {
    const auto shown = view();
    const auto* object = dynamic_cast<const display::DisplayObject*>(shown.get());
    return !object || object->stage();
}

PlaybackStep CombatPlayback::begin(const std::string& source, std::function<void()> shown, double morePatience) {
    const auto playing = _playing = std::make_shared<Playing>(Playing{source, std::move(shown)});
    const auto giveUp = [this, playing] {
        if (playing == _playing && isSeen())
            Logger::logError(this, "never shown: " + playing->source);
        complete(playing);
    };
    _patience = display::FrameClock::game().delayCall({this, giveUp}, PATIENCE + morePatience);
    return {source, platform::Callback<void()>(this, [this, playing] { complete(playing); })};
}

void CombatPlayback::complete(const std::shared_ptr<Playing>& playing) {
    if (!playing || playing != _playing)
        return;
    Logger::logInfo(this, "complete() source: " + playing->source);
    _patience.stop();
    const auto shown = std::move(playing->shown);
    _playing = nullptr;
    if (shown)
        platform::Guard::run(shown);
    advance();
}

void CombatPlayback::advance() {
    _mustAdvanceAgain = true;
    if (std::exchange(_isAdvancing, true)) // Somebody further up is at it and goes on.
        return;
    while (std::exchange(_mustAdvanceAgain, false))
        while (_playNext()) {
        }
    _isAdvancing = false;
}

bool CombatPlayback::skip() {
    if (_isAdvancing)
        return false;
    Logger::logInfo(this, "skip()");
    _isAdvancing = true; // What the view completes while it clears up waits for us.
    tell(&ICombatView::skipPlayback);
    platform::Guard::run([this] { complete(_playing); });
    _isAdvancing = false;

    _isSkipping = true;
    advance();
    _isSkipping = false;
    return true;
}

} // namespace game::combat
