#include "game/screens/user/AvatarStatsList.h"

#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "proto/Amounts.h"
#include "proto/combat.pb.h"
#include "proto/common.pb.h"

namespace game::screens {

using managers::ItemsManager;
using managers::UserManager;
using UserSkills = proto::combat::UserSkills;

namespace {

constexpr int SKILLS_TO_DISPLAY[] = {
    UserSkills::US_MAX_HEALTH, UserSkills::US_HEALING, UserSkills::US_ATTACK, UserSkills::US_WILL};

} // namespace

void AvatarStatsList::createChildren() {
    VerticalGroup::createChildren();
    for (const int skillId : SKILLS_TO_DISPLAY)
        _views[skillId] = add<AvatarStatView>(skillId);
}

void AvatarStatsList::initInstance() {
    VerticalGroup::initInstance();
    setAutoUpdate(true);
}

void AvatarStatsList::setSelectedCultId(int cultId) {
    if (std::exchange(_selectedCultId, cultId) != cultId)
        update();
}

void AvatarStatsList::setAutoUpdate(bool isUpdating) {
    const platform::EventHandler handler{this, &AvatarStatsList::update};
    auto& user = UserManager::getInstance();
    auto& items = ItemsManager::getInstance();
    user.removeEventListener(UserManager::SKILLS_CHANGED, handler);
    items.removeEventListener(ItemsManager::EQUIPPED_RUNES_AND_PETS_CHANGED, handler);
    if (!isUpdating)
        return;
    user.addEventListener(UserManager::SKILLS_CHANGED, handler);
    items.addEventListener(ItemsManager::EQUIPPED_RUNES_AND_PETS_CHANGED, handler);
    update();
}

void AvatarStatsList::update() {
    const auto runes = ItemsManager::getInstance().getEquippedRunes(_selectedCultId);
    for (const auto& [skillId, view] : _views) {
        int value = UserManager::getInstance().getUserSkillValue(skillId);
        for (const auto& rune : runes)
            value += proto::Amounts::at(rune.itemData->artifactInfo()->user_absolute_modifiers(), skillId);
        view->setValue(value);
    }
}

void AvatarStatsList::setDelta(int skillId, int delta) {
    if (const auto view = _views.find(skillId); view != _views.end())
        view->second->setDelta(delta);
}

void AvatarStatsList::clearDeltas() {
    for (const auto& [skillId, view] : _views)
        view->setDelta(0);
}

} // namespace game::screens
