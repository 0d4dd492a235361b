#include "game/ui/header/HeaderCounter.h"

#include "display/Tween.h"
#include "game/assets/GameTexturesManager.h"
#include "game/managers/DictionariesManager.h"
#include "game/managers/GameManagersController.h"
#include "game/managers/UserManager.h"
#include "game/ui/header/HeaderData.h"
#include "platform/Error.h"
#include "proto/dictionary_records.pb.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

namespace game::ui {

using display::FrameClock;
using managers::DictionariesManager;
using managers::GameManagersController;
using managers::UserManager;
using toolkit::Anchor;

HeaderCounterLayout::HeaderCounterLayout()
    : StateButton({"header.counter.button", "header.counter.button_over", "header.counter.button_down"}) {}

void HeaderCounterLayout::createChildren() {
    StateButton::createChildren();
    // All counters of the header are drawn together: first the backgrounds, then the icons, ...
    const auto background = add<GameImage>("header.counter.bg");
    background->place(Anchor::LEFT, {.left = 45});
    background->layerIndex = 1;
    _iconImage = add<GameImage>();
    _iconImage->place(Anchor::LEFT);
    _iconImage->layerIndex = 2;
    _valueField = add<AutoFitTextField>(130, BitmapTextFormats::MEDIUM_30_GRADIENT);
    _valueField->place(Anchor::CENTER, {.left = 27});
    _valueField->layerIndex = 3;
    _plusImage = add<toolkit::SmartImage>(stateTexture());
    _plusImage->place(Anchor::RIGHT, {.right = 20});
    _plusImage->layerIndex = 4;
}

void HeaderCounter::initInstance() {
    HeaderCounterLayout::initInstance();
    setAutoUpdate(true);
}

void HeaderCounter::destroy() {
    FrameClock::game().removeTweens(this);
    HeaderCounterLayout::destroy();
}

void HeaderCounter::setButton(bool isButton) {
    _plusImage->setVisible(isButton);
    setEnabled(isButton);
}

void HeaderCounter::setCount(int count) {
    if (std::exchange(_count, count) != count)
        _valueField->setText(std::to_string(count));
}

void HeaderCounter::moveTo(int value) {
    FrameClock::game().removeTweens(this);
    if (_count == NOTHING_SHOWN || value == _count) {
        setCount(value);
        return;
    }
    const double seconds = std::min(0.5 + std::abs(double(value) - _count) / 10000, 1.5);
    FrameClock::game()
        .tween(this, seconds, display::TransitionFunctions::quadOut)
        .animate(&HeaderCounter::count, &HeaderCounter::setCount, value);
}

void ResourceCounter::initInstance() {
    HeaderCounter::initInstance();
    if (const auto resource = DictionariesManager::getInstance().getResource(_resourceId))
        _iconImage->setTexture(assets::GameTexturesManager::getInstance().getTextureByDicLink(resource->medium_icon()));
}

void ResourceCounter::setAutoUpdate(bool isFollowing) {
    auto& user = UserManager::getInstance();
    auto& controller = GameManagersController::getInstance();
    const platform::EventHandler handler{this, &ResourceCounter::update};
    if (isFollowing) {
        user.addEventListener(UserManager::RESOURCES_CHANGED, handler);
        controller.addEventListener(GameManagersController::EVENT_ALL_MANAGERS_ACTIVATED, handler);
        update();
    } else {
        user.removeEventListener(UserManager::RESOURCES_CHANGED, handler);
        controller.removeEventListener(GameManagersController::EVENT_ALL_MANAGERS_ACTIVATED, handler);
    }
}

void ResourceCounter::update() {
    const int amount = UserManager::getInstance().resources().amount(_resourceId);
    moveTo(amount);
    const auto resource = DictionariesManager::getInstance().getResource(_resourceId);
    setButton(resource && (resource->has_max_limit() ? amount < resource->max_limit() : resource->has_option_id()));
}

void ResourceCounter::handleTriggered() {
    HeaderCounter::handleTriggered();
    toolkit::TooltipOrganizer::hideCurrentTooltip();
    UserManager::getInstance().openBank(_resourceId);
}

std::shared_ptr<HeaderCounter> createHeaderCounter(std::string_view type) {
    static const std::map<std::string_view, int> RESOURCES{
        {HeaderCounterTypes::COINS, 1},       {HeaderCounterTypes::DIAMONDS, 2}, {HeaderCounterTypes::SHATTERS, 7},
        {HeaderCounterTypes::MARKS, 8},       {HeaderCounterTypes::ONYXES, 9},   {HeaderCounterTypes::PET_FOOD, 10},
        {HeaderCounterTypes::SNOWFLAKES, 11},
    };
    const auto resource = RESOURCES.find(type);
    if (resource == RESOURCES.end())
        throw platform::Error("Unknown header counter type " + std::string(type));
    return platform::create<ResourceCounter>(resource->second);
}

} // namespace game::ui
