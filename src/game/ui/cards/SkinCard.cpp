#include "game/ui/cards/SkinCard.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/avatars.pb.h"

namespace game::ui {

int SkinCard::qualityId() {
    return dic().getParameterInt("items.skins_quality");
}

void SkinCard::createChildren() {
    Card::createChildren();
    if (!_avatar)
        return;
    if (_avatar->full_picture().empty())
        showPlainFace(_avatar->avatar_icon());
    else
        showFace(_avatar->full_picture());
    showQuality(qualityId());
}

} // namespace game::ui
