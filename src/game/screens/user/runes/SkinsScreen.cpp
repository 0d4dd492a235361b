#include "game/screens/user/runes/SkinsScreen.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/SkinsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/screens/user/runes/AvatarWithSkinsView.h"
#include "proto/common.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/progress.pb.h"

namespace game::screens {

using managers::AvatarsManager;
using managers::SkinsManager;
using navigation::PopupWindowTypes;
using toolkit::Anchor;
using ui::HeaderCounterTypes;
using ui::SmallGreenTextButton;

namespace {

constexpr double FIGURE_SCALE = 1.25; // As large as the stage is high.
constexpr double FEET = 30;           // Above its lower edge.

} // namespace

SkinsScreen::SkinsScreen() {
    header.titleKey = "screen.skins.title";
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    admit({PopupWindowTypes::TYPE_EVENT}); // A new look is announced: the player shall see it here.
}

void SkinsScreen::createChildren() {
    WearScreen::createChildren();
    _figure = stage->add<ui::AnimatedAvatarView>();
    _figure->setScale(FIGURE_SCALE);
    _figure->place(Anchor::BOTTOM, {.bottom = FEET});
    const auto addButton = [this](const char* textKey, void (SkinsScreen::*act)()) {
        const auto button = stage->add<SmallGreenTextButton>();
        button->setTextKey(textKey);
        button->place(Anchor::BOTTOM);
        button->addEventListener(SmallGreenTextButton::TRIGGERED, {this, act});
        return button;
    };
    _equipButton = addButton("skins.equip", &SkinsScreen::equip);
    _buyButton = addButton("skins.buy", &SkinsScreen::buy);

    _avatars = side->add<SkinsAvatarsList>();
    _avatars->addEventListener(AvatarWithSkinsView::SKIN_SELECTED_EVENT, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        select(*event.data<ui::AnimatedAvatarView::AvatarPtr>());
    }));

    _description = foot->add<ui::BottomTextPanel>();
}

void SkinsScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    WearScreen::applyParams(params);
    if (const auto given = std::dynamic_pointer_cast<const navigation::SkinsScreenParams>(params))
        _skin = given->selectedAvatar;
    if (!_skin)
        _skin = SkinsManager::getInstance().getCurrentLook(managers::UserManager::getInstance().cultId());
    if (_skin)
        present();
    else
        closeSoon();
}

void SkinsScreen::prepareForShow() {
    WearScreen::prepareForShow();
    if (!_skin)
        return;
    SkinsManager::getInstance().addEventListener(SkinsManager::SKINS_CHANGED, {this, &SkinsScreen::update});
    present();
}

void SkinsScreen::present() {
    select(_skin);
    _avatars->scrollToCult(_skin->cult_id());
}

void SkinsScreen::completeHide() {
    SkinsManager::getInstance().removeEventListener(SkinsManager::SKINS_CHANGED, {this, &SkinsScreen::update});
    WearScreen::completeHide();
}

void SkinsScreen::select(const ui::AnimatedAvatarView::AvatarPtr& skin) {
    _skin = skin;
    _avatars->setSelectedSkin(*skin);
    _figure->setAvatar(skin);
    update();
}

void SkinsScreen::update() {
    const auto& skins = SkinsManager::getInstance();
    const bool isUnlocked = skins.isUnlocked(*_skin);
    const bool isAvatarOwned = AvatarsManager::getInstance().canBeEquipped(_skin->cult_id());
    _equipButton->setVisible(isUnlocked && isAvatarOwned && !skins.isEquipped(*_skin));
    // With its usual look one buys the avatar itself.
    _buyButton->setVisible(_skin->has_option_id() && (isAvatarOwned ? !isUnlocked : _skin->gender() == 0));
    _description->setTextProvider([this] { return describe(); });
}

std::string SkinsScreen::describe() const {
    std::string text;
    if (_skin->gender() == 0 || SkinsManager::getInstance().isUnlocked(*_skin)) {
        text = getText("skins.unlocked.description");
    } else if (_skin->restrictions_size() > 0) {
        const auto& aim = _skin->restrictions(0);
        const auto trigger = dic().getTrigger(aim.trigger_id());
        text = (trigger ? trigger->title() : std::string()) + ": " +
               std::to_string(managers::TriggersManager::getInstance().getTriggerValue(aim.trigger_id())) + "/" +
               std::to_string(aim.lower_bound());
    } else {
        text = _skin->title().empty() ? getText("skins.locked.description") : _skin->title();
    }
    if (!AvatarsManager::getInstance().canBeEquipped(_skin->cult_id()))
        text += "\n" + getText("skins.unlock_avatar_to_equip");
    return text;
}

void SkinsScreen::equip() {
    waiting.begin();
    AvatarsManager::getInstance().equipAvatar(_skin->cult_id(), _skin->gender(),
        {this,
            [this] {
                update();
                waiting.end();
            }},
        {this, [this] { waiting.end(); }});
}

void SkinsScreen::buy() {
    navigation::ScreenManager::getInstance().openScreenByName(ScreenNames::PAYMENT_OPTION_INFO,
        std::make_shared<navigation::PaymentOptionInfoScreenParams>(_skin->option_id()));
}

} // namespace game::screens
