#include "game/screens/main/TimerChestsContainer.h"

#include "display/FrameClock.h"
#include "game/dictionary/Texts.h"

#include <algorithm>
#include <cmath>

namespace game::screens {

using display::FrameClock;
using managers::TimerChestsManager;

namespace {

constexpr double ROW_HEIGHT = 280;
constexpr double CHESTS_GAP = 10;

// A jump, a rest, and each chest a little after the one before.
constexpr double ANIMATION_DURATION = 0.5;
constexpr double ANIMATION_DELAY = 3;
constexpr double ANIMATION_TIME_STEP = 0.2;

} // namespace

void TimerChestsContainer::createChildren() {
    VerticalGroup::createChildren();
    const int count = getParameterInt("items.unlockable_containers_count");
    const auto addRow = [&](int from, int to) {
        const auto row = add<toolkit::HorizontalGroup>(CHESTS_GAP);
        row->setHeight(ROW_HEIGHT);
        for (int i = from; i < to; ++i)
            _chestViews.push_back(row->add<TimerChest>());
    };
    const int half = (count + 1) / 2;
    addRow(0, half);
    addRow(half, count);
}

void TimerChestsContainer::initInstance() {
    VerticalGroup::initInstance();
    TimerChestsManager::getInstance().addEventListener(
        TimerChestsManager::TIMER_CHESTS_CHANGED, {this, &TimerChestsContainer::updateChests});
}

void TimerChestsContainer::updateChests() {
    const auto& chests = TimerChestsManager::getInstance().timerChests();
    for (size_t i = 0; i < _chestViews.size(); ++i)
        _chestViews[i]->setChest(i < chests.size() ? chests[i] : nullptr);
    FrameClock::game().removeFrameHandler({this, &TimerChestsContainer::advanceTime});
    // One that opens by itself jumps at once, so the clock runs for it too.
    if (!chests.empty())
        FrameClock::game().addFrameHandler({this, &TimerChestsContainer::advanceTime});
}

void TimerChestsContainer::advanceTime(double seconds) {
    _animationTime += seconds;
    for (size_t i = 0; i < _chestViews.size(); ++i) {
        const double time =
            std::fmod(_animationTime - ANIMATION_TIME_STEP * double(i), ANIMATION_DURATION + ANIMATION_DELAY);
        _chestViews[i]->animate(std::max(0.0, time - ANIMATION_DELAY) / ANIMATION_DURATION);
    }
}

} // namespace game::screens
