#include "game/screens/user/runes/SkinSlot.h"

#include "game/managers/SkinsManager.h"
#include "proto/dictionary/avatars.pb.h"

namespace game::screens {

using managers::SkinsManager;

void SkinSlot::createChildren() {
    WornSlot::createChildren();
    _face = add<SquareSlotFace>("pet.icon_not_found");
}

int SkinSlot::thingId() const {
    return _avatar ? _avatar->avatar_id() : 0;
}

void SkinSlot::setAvatar(const AvatarPtr& avatar) {
    _avatar = avatar;
    setTouchable(avatar != nullptr);
    const auto& skins = SkinsManager::getInstance();
    _face->setActive(avatar && skins.isEquipped(*avatar));
    if (avatar)
        _face->showPicture(skins.isUnlocked(*avatar) ? avatar->avatar_icon() : avatar->avatar_icon_na());
    else
        _face->showNothing();
}

} // namespace game::screens
