#include "game/screens/events/EventNewSkinScreen.h"

#include "game/data/EventsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/AvatarsManager.h"
#include "game/ui/AnimatedAvatarView.h"
#include "game/ui/background/Plate.h"
#include "proto/dictionary/avatars.pb.h"

namespace game::screens {

using managers::AvatarsManager;
using toolkit::Anchor;

namespace {

constexpr double FIGURE_SCALE = 1.25;
constexpr double FEET = 130;                ///< The button stands below them.
constexpr double LIGHT_BEHIND_FIGURE = 0.4; ///< Wings and veils let it through.

} // namespace

void EventNewSkinScreen::addContent(toolkit::SimpleGroup& area) {
    _avatar = dic().getAvatar(tag(data::EventsConsts::META_AVATAR));
    if (!_avatar)
        return;
    ui::addLight(area, LIGHT_BEHIND_FIGURE);
    const auto figure = area.add<ui::AnimatedAvatarView>();
    figure->setScale(FIGURE_SCALE);
    figure->place(Anchor::BOTTOM, {.bottom = FEET});
    figure->setAvatar(_avatar);

    _equipButton = area.add<ui::SmallGreenTextButton>();
    _equipButton->setTextKey("skins.equip");
    _equipButton->place(Anchor::BOTTOM, {.bottom = 20});
    _equipButton->setVisible(isPlayable());
    _equipButton->addEventListener(ui::SmallGreenTextButton::TRIGGERED, {this, &EventNewSkinScreen::equip});
}

bool EventNewSkinScreen::isPlayable() const {
    return _avatar && AvatarsManager::getInstance().canBeEquipped(_avatar->cult_id());
}

std::string EventNewSkinScreen::descriptionText() const {
    const std::string step = nextStep();
    return BaseEventScreen::descriptionText() + (step.empty() ? "" : "\n" + step);
}

std::string EventNewSkinScreen::nextStep() const {
    if (!_avatar)
        return {};
    if (!isPlayable())
        return getText("skins.unlock_avatar_to_equip");
    // Who puts it on may have been fighting with another avatar, and finds the arena closed.
    return AvatarsManager::getInstance().mayMeetOthers(_avatar->cult_id()) ? std::string()
                                                                           : getText("skins.train_avatar_to_fight", "");
}

void EventNewSkinScreen::show(platform::Callback<void()> callback) {
    BaseEventScreen::show(std::move(callback));
    if (_avatar)
        count("skin unlocked", {{"avatar", _avatar->cult_id()}, {"gender", _avatar->gender()}});
}

void EventNewSkinScreen::equip() {
    _waiting.begin();
    AvatarsManager::getInstance().equipAvatar(_avatar->cult_id(), _avatar->gender(),
        {this,
            [this] {
                _equipButton->setVisible(false);
                _waiting.end();
            }},
        {this, [this] { _waiting.end(); }});
}

} // namespace game::screens
