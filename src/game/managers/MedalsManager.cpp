#include "game/managers/MedalsManager.h"

#include "game/data/RewardsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "game/managers/UserProperties.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/main.pb.h"

#include <algorithm>

namespace game::managers {

namespace main = proto::main;

namespace {

constexpr int MAIN = main::ModId::MODULE_ID;

MedalsManager::MedalRank findRank(const std::shared_ptr<const main::dictionaryData::Medal>& medal, int rankId) {
    if (!medal)
        return nullptr;
    const auto found =
        std::ranges::find_if(medal->medal_ranks(), [&](const auto& rank) { return rank.rank_id() == rankId; });
    return found == medal->medal_ranks().end() ? nullptr : MedalsManager::MedalRank(medal, &*found);
}

} // namespace

MedalsManager& MedalsManager::getInstance() {
    static const auto instance = platform::create<MedalsManager>();
    return *instance;
}

void MedalsManager::handleInit() {
    listenToServer(MAIN, main::EventIds::MEDAL_STATE_CHANGED, {this, &MedalsManager::handleMedalChanged});
    listen(UserManager::getInstance(), UserManager::START_INFO_CHANGED, {this, &MedalsManager::readStartInfo});
    readStartInfo();
    completeInit();
}

void MedalsManager::readStartInfo() {
    const auto former = std::exchange(_medalsById, {});
    if (const auto& info = UserManager::getInstance().startUserInfo())
        for (const auto& medal : info->medals())
            _medalsById.emplace(medal.medal_id(), MedalState{medal.rank_id(), medal.reward_taken()});
    updateIndicator();
    for (const auto& [medalId, state] : _medalsById)
        if (const auto known = former.find(medalId); known == former.end() || known->second != state)
            raise(MEDAL_CHANGED, medalId);
}

void MedalsManager::handleMedalChanged(const main::MedalStateChangedEvent& event) {
    if (event.achived())
        _medalsById[event.medal_id()] = {event.rank_id(), event.reward_taken()};
    else
        _medalsById.erase(event.medal_id());
    updateIndicator();
    raise(MEDAL_CHANGED, int(event.medal_id()));
}

void MedalsManager::updateIndicator() {
    _medalRewardsIndicator->setChanges(
        std::ranges::any_of(_medalsById, [](const auto& medal) { return !medal.second.isRewardTaken; }));
}

int MedalsManager::getMedalRankId(int medalId) const {
    const auto found = _medalsById.find(medalId);
    return found == _medalsById.end() ? 0 : found->second.rankId;
}

MedalsManager::MedalRank MedalsManager::getCurrentMedalRank(int medalId) const {
    return findRank(dic().getMedal(medalId), getMedalRankId(medalId));
}

MedalsManager::MedalRank MedalsManager::getNextMedalRank(int medalId) const {
    const auto next = findRank(dic().getMedal(medalId), getMedalRankId(medalId) + 1);
    return next ? next : getCurrentMedalRank(medalId);
}

bool MedalsManager::isMedalCompleted(int medalId) const {
    const auto next = getNextMedalRank(medalId);
    return _medalsById.contains(medalId) && next && next->rank_id() == getMedalRankId(medalId);
}

bool MedalsManager::medalHasRewards(int medalId) const {
    const auto found = _medalsById.find(medalId);
    return found != _medalsById.end() && !found->second.isRewardTaken;
}

int MedalsManager::completedMedals() const {
    return int(std::ranges::count_if(_medalsById, [this](const auto& medal) { return isMedalCompleted(medal.first); }));
}

void MedalsManager::requestTakeMedalReward(int medalId, Handler failed) {
    main::takeMedalReward::Request request;
    request.set_medal_id(medalId);
    const auto rank = getCurrentMedalRank(medalId); // The medal may have moved on when the answer comes.
    ServerRequester::ask<main::takeMedalReward>(request,
        {this,
            [medalId, rank] {
                if (!rank)
                    return;
                corelib::Properties properties{{"medal_id", medalId}, {"rank_id", rank->rank_id()}};
                data::RewardsUtils::getResourcesData(rank->rewards()).addToLogProperties(properties, "received");
                UserProperties::sendEvent("medal", "reward taken", properties);
            }},
        failed, {.isQuiet = true});
}

} // namespace game::managers
