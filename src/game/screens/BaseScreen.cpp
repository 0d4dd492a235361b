#include "game/screens/BaseScreen.h"

#include "display/Tween.h"
#include "game/assets/GameTexturesManager.h"
#include "game/navigation/ScreenManager.h"

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;

namespace {

constexpr double SLIDE_TIME = 0.25;
constexpr double SLIDE_WAY = 50; // Down, when it comes and when it goes.

/// Behind most screens: kept, or it would be loaded again for each of them.
constexpr std::string_view SHARED_BACKGROUND = "world.bg.blur";

} // namespace

void BaseScreen::initInstance() {
    SimpleGroup::initInstance();
    fill();
}

void BaseScreen::destroy() {
    _params = nullptr; // Whoever waits for it to be seen waits in vain.
    SimpleGroup::destroy();
}

void BaseScreen::close() {
    navigation::ScreenManager::getInstance().closeScreenByName(_name);
}

toolkit::TexturePtr BaseScreen::bgTexture() const {
    if (_bgTextureKey.empty())
        return nullptr;
    return assets::GameTexturesManager::getInstance().getTextureByDicKey(
        _bgTextureKey, {.isSaved = _bgTextureKey == SHARED_BACKGROUND, .hasMipMaps = false});
}

void BaseScreen::slide(double fromY, double toY, double toAlpha, void (BaseScreen::*complete)()) {
    auto& clock = FrameClock::game();
    clock.removeTweens(this);
    setY(fromY);
    clock.tween(this, SLIDE_TIME).fadeTo(toAlpha);
    clock.tween(this, SLIDE_TIME, toAlpha == 1 ? TransitionFunctions::quadOut : TransitionFunctions::quadIn)
        .moveTo(x(), toY)
        .onComplete({this, complete});
}

void BaseScreen::show(platform::Callback<void()> callback) {
    _shown = std::move(callback);
    setAlpha(0);
    slide(-SLIDE_WAY, 0, 1, &BaseScreen::completeShow);
}

/// From where it is: what comes before the player by itself may come when this one has hardly begun to show.
void BaseScreen::hide(platform::Callback<void()> callback) {
    _hidden = std::move(callback);
    slide(y(), SLIDE_WAY, 0, &BaseScreen::completeHide);
}

void BaseScreen::callOpenCallback() const {
    if (const auto params = _params)
        params->openCallback();
}

platform::Callback<void()> BaseScreen::takeCloseCallback() {
    return _params ? std::exchange(_params->closeCallback, nullptr) : nullptr;
}

} // namespace game::screens
