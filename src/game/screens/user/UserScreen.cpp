#include "game/screens/user/UserScreen.h"

#include "game/combat/model/PVPManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ScreenManager.h"
#include "game/managers/UserManager.h"
#include "game/ui/buttons/PlayButton.h"
#include "proto/dictionary/avatars.pb.h"

namespace game::screens {

using managers::UserManager;
using toolkit::Anchor;
using ui::HeaderCounterTypes;

UserScreen::UserScreen() {
    header.counterTypes = {std::string(HeaderCounterTypes::COINS), std::string(HeaderCounterTypes::DIAMONDS)};
    setBackground("world.bg.blur");
    setPlaylist("user");
}

void UserScreen::createChildren() {
    BaseScreen::createChildren();
    _avatarView = add<ui::AnimatedAvatarView>();
    _avatarView->setScale(AVATAR_SCALE);
    _avatarView->place(Anchor::BOTTOM_LEFT, {.left = 480, .bottom = 120});

    const auto play = add<ui::PlayButton>();
    play->place(Anchor::BOTTOM_RIGHT, {.right = 20, .bottom = 32});
    play->addEventListener(toolkit::ButtonComponent::TRIGGERED,
                           {this, [](platform::Event& event) {
                                event.stopPropagation();
                                combat::PVPManager::getInstance().startArenaCombat();
                            }});
}

void UserScreen::prepareForShow() {
    BaseScreen::prepareForShow();
    const auto& user = UserManager::getInstance();
    _avatarView->setAvatar(dic().getAvatar(user.avatarId()));
    if (const auto cult = dic().getCult(user.cultId()))
        managers::ScreenManager::getInstance().setTitleText(cult->title());
}

} // namespace game::screens
