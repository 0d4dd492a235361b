#include "game/screens/user/runes/SkinsAvatarsList.h"

#include "game/managers/SkinsManager.h"
#include "game/screens/user/runes/AvatarWithSkinsView.h"
#include "proto/dictionary/avatars.pb.h"

namespace game::screens {

using managers::SkinsManager;

void SkinsAvatarsList::initInstance() {
    AvatarsList::initInstance();
    SkinsManager::getInstance().addEventListener(SkinsManager::SKINS_CHANGED, whileAlive([this] {
        for (const auto& row : rows())
            row->updateSlots();
    }));
}

std::shared_ptr<AvatarRow> SkinsAvatarsList::createRow(int cultId) const {
    return platform::create<AvatarWithSkinsView>(cultId);
}

void SkinsAvatarsList::setSelectedSkin(const proto::main::dictionaryData::Avatar& skin) {
    setSelectedThingId(skin.avatar_id());
    setSelectedCultId(skin.cult_id());
}

} // namespace game::screens
