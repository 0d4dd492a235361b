#include "game/combat/players/PlayerAvatar.h"

#include "game/dictionary/DictionariesManager.h"

namespace game::combat {

void PlayerAvatar::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(0, 0);
    setTouchable(false);
}

void PlayerAvatar::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    _figure = add<ui::AnimatedAvatarView>();
}

void PlayerAvatar::setAvatar(int avatarId) {
    _figure->setAvatar(dic().getAvatar(avatarId));
}

void PlayerAvatar::disappearAvatar(platform::Callback<void()> completeHandler) {
    completeHandler();
}

} // namespace game::combat
