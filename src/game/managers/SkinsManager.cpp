#include "game/managers/SkinsManager.h"

#include "corelib/Logger.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/main.pb.h"

#include <algorithm>

namespace game::managers {

namespace main = proto::main;

SkinsManager& SkinsManager::getInstance() {
    static const auto instance = platform::create<SkinsManager>();
    return *instance;
}

void SkinsManager::handleInit() {
    listenToServer(main::ModId::MODULE_ID, main::EventIds::NEW_SKIN, {this, &SkinsManager::handleNewSkin});
    auto& user = UserManager::getInstance();
    listen(user, UserManager::LOOK_CHANGED, {this, &SkinsManager::handleLookChanged});
    listen(user, UserManager::START_INFO_CHANGED, {this, &SkinsManager::readStartInfo});
    readStartInfo();
    completeInit();
}

void SkinsManager::readStartInfo() {
    const auto former = std::exchange(_skinsByCultIds, {});
    if (const auto& info = UserManager::getInstance().startUserInfo())
        for (const auto& skin : info->skins())
            _skinsByCultIds[skin.cult_id()] = {{skin.genders().begin(), skin.genders().end()}, skin.current_gender()};
    if (former != _skinsByCultIds)
        raise(SKINS_CHANGED);
}

int SkinsManager::getCurrentGender(int cultId) const {
    const auto found = _skinsByCultIds.find(cultId);
    return found == _skinsByCultIds.end() ? 0 : found->second.currentGender;
}

std::shared_ptr<const SkinsManager::Avatar> SkinsManager::getCurrentLook(int cultId) const {
    const auto look = dic().getAvatarByCultAndGender(cultId, getCurrentGender(cultId));
    return look ? look : dic().getAvatarByCultAndGender(cultId, 0);
}

void SkinsManager::handleLookChanged() {
    const auto& user = UserManager::getInstance();
    setCurrentGender(user.cultId(), user.gender());
}

void SkinsManager::setCurrentGender(int cultId, int gender) {
    _skinsByCultIds[cultId].currentGender = gender;
    raise(SKINS_CHANGED);
}

bool SkinsManager::isUnlocked(const Avatar& avatar) const {
    const auto found = _skinsByCultIds.find(avatar.cult_id());
    return found != _skinsByCultIds.end() && std::ranges::count(found->second.genders, avatar.gender()) > 0;
}

bool SkinsManager::isEquipped(const Avatar& avatar) const {
    return getCurrentGender(avatar.cult_id()) == avatar.gender();
}

void SkinsManager::handleNewSkin(const main::NewSkinEvent& event) {
    const auto avatar = dic().getAvatar(event.avatar_id());
    if (!avatar) {
        corelib::Logger::logWarning(this, "There is no avatar " + std::to_string(event.avatar_id()));
        return;
    }
    auto& genders = _skinsByCultIds[avatar->cult_id()].genders;
    if (std::ranges::count(genders, avatar->gender()) > 0)
        return;
    genders.push_back(avatar->gender());
    raise(SKINS_CHANGED);
}

} // namespace game::managers
