#include "game/managers/RatingManager.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "game/data/RewardsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/UserManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/PopupWindowManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>
#include <limits>

namespace game::managers {

using corelib::Logger;
using dictionary::DictionariesManager;
using navigation::BaseScreenParams;
using navigation::PopupWindowManager;
using navigation::PopupWindowTypes;
using navigation::ScreenManager;
using navigation::Turn;
using toolkit::TimeController;
namespace rating = proto::rating;

namespace {

constexpr int MODULE = rating::ModId::MODULE_ID;
constexpr int REWARD_PAUSE = 300; ///< Seconds until a reward that was refused is offered again.

} // namespace

// --- Leagues ---

int RankData::rankId() const {
    return int(ratingRank->rank());
}

int RankData::lowerBound() const {
    return int(ratingRank->threshold());
}

std::vector<proto::common::Reward> RankData::rewards() const {
    proto::common::Reward reward;
    reward.set_reward_id(proto::common::reward::Id::ARTIKULS);
    reward.mutable_params()->Add(ratingRank->artikul_ids().begin(), ratingRank->artikul_ids().end());
    return {reward};
}

bool RankData::isChaosRank() const {
    return rankId() == dic().getParameterInt("rating.id_chaos_league");
}

bool RankData::isSarvethRank() const {
    return rankId() == dic().getParameterInt("rating.id_sarveth_league");
}

std::string RankData::toString() const {
    return "[RankData " + std::to_string(rankId()) + " [" + std::to_string(lowerBound()) + ":" +
           std::to_string(upperBound) + "]]";
}

/// A hidden rank belongs to the league below it.
void RatingManager::buildRanks() {
    _rankDataList.clear();
    int upperBound = RankData::NO_BOUND;
    for (const auto& row : dic().ratingRanksList()) {
        if (row->is_hidden())
            continue;
        _rankDataList.push_back(std::make_shared<const RankData>(RankData{row, upperBound}));
        upperBound = int(row->threshold()) - 1;
    }
    if (_userRating != 0)
        updateUserRank();
}

RatingManager::Rank RatingManager::getRankDataByRatingValue(int ratingValue) const {
    const auto found =
        std::ranges::find_if(_rankDataList, [&](const Rank& rank) { return rank->isContainsRating(ratingValue); });
    return found == _rankDataList.end() ? nullptr : *found;
}

int RatingManager::getRankIdByRatingValue(int ratingValue) const {
    const auto rank = getRankDataByRatingValue(ratingValue);
    return rank ? rank->rankId() : 0;
}

RatingManager::Rank RatingManager::getRankDataByRankId(int rankId) const {
    const auto found = std::ranges::find(_rankDataList, rankId, &RankData::rankId);
    return found == _rankDataList.end() ? nullptr : *found;
}

RatingManager::Rank RatingManager::getNextRankData(const RankData& rank) const {
    if (rank.upperBound == RankData::NO_BOUND)
        return nullptr;
    const auto next = std::find_if(_rankDataList.rbegin(), _rankDataList.rend(),
        [&](const Rank& above) { return above->lowerBound() > rank.upperBound; });
    return next == _rankDataList.rend() ? nullptr : *next;
}

int RatingManager::getBottomRankId() const {
    return _rankDataList.empty() ? 1 : _rankDataList.back()->rankId();
}

std::shared_ptr<const proto::main::dictionaryData::RatingRank> RatingManager::userRank() const {
    return dic().getRatingRank(_userRankId);
}

// --- A session ---

RatingManager& RatingManager::getInstance() {
    static const auto instance = platform::create<RatingManager>();
    return *instance;
}

void RatingManager::initInstance() {
    UserProperties::addPart({this, &RatingManager::getPropertiesForLogging});
}

void RatingManager::handleInit() {
    buildRanks();
    // Those who show leagues hear of new texts too, and find the new ones.
    listen(dic(), DictionariesManager::PROCESSED, {this, &RatingManager::buildRanks}, 1);
    listenToServer(MODULE, rating::EventIds::USER_RATING_CHANGED, {this, &RatingManager::handleRatingChanged});
    refresh();
    _rewardPause.setCountdown(0);
    updateMiniRatings();
    updateUnlockedRatingAchievements();
    corelib::DebugCommand::registerCallback("rating", whileAlive([this](const std::vector<std::string>& words) {
        setUserRating(words.empty() ? 0 : std::atoi(words[0].c_str()));
        return true;
    }));
}

// --- The rating ---

void RatingManager::getOwnerRating() {
    getAnyUserRating(UserManager::getInstance().userId(),
        {this, [this](int, const rating::getUserRating::Response& answer) { handleOwnRating(answer); }});
}

void RatingManager::getAnyUserRating(
    int userId, platform::Callback<void(int, const rating::getUserRating::Response&)> callback) {
    rating::getUserRating::Request request;
    request.set_user_id(userId);
    ServerRequester::ask<rating::getUserRating>(
        request, whileAlive([userId, callback = std::move(callback)](
                                const rating::getUserRating::Response& answer) { callback(userId, answer); }));
}

void RatingManager::handleOwnRating(const rating::getUserRating::Response& answer) {
    setTop(answer.top());
    setUserRating(int(answer.rating()));
    _ratingReset.emplace(answer.top_reduce_backtimer());
    TimeController::registerQuestion({this, &RatingManager::getOwnerRating}, *_ratingReset);
}

void RatingManager::handleRatingChanged(const rating::UserRatingChangedEvent& event) {
    setUserRating(int(event.rating()));
}

void RatingManager::setUserRating(int newRating) {
    if (std::exchange(_userRating, newRating) != newRating)
        raise(USER_RATING_VALUE_CHANGED, newRating);
    updateUserRank();
    Logger::logInfo(
        this, "setUserRating() rating: " + std::to_string(_userRating) + ", rankId: " + std::to_string(_userRankId));
    completeInit();
    UserProperties::send(getPropertiesForLogging());
}

void RatingManager::updateUserRank() {
    const int rankId = getRankIdByRatingValue(_userRating);
    if (std::exchange(_userRankId, rankId) != rankId)
        raise(USER_RATING_RANK_CHANGED, rankId);
}

void RatingManager::setTop(const Top& top) {
    _top = top;
    const auto own = std::ranges::find(_top, UserManager::getInstance().userId(), &rating::UserRating::user_id);
    _lastUserTopPlace = std::exchange(_userTopPlace, own == _top.end() ? 0 : int(own->position()));
}

int RatingManager::lastUserTopPlace() const {
    return _lastUserTopPlace ? _lastUserTopPlace : std::numeric_limits<int>::max();
}

corelib::Properties RatingManager::getPropertiesForLogging() const {
    return {{"rating", _userRating}, {"rank_id", _userRankId}};
}

// --- The short competitions ---

void RatingManager::updateMiniRatings() {
    ServerRequester::ask<rating::getMiniRatingInfo>({this, &RatingManager::handleMiniRatings});
}

void RatingManager::handleMiniRatings(const rating::getMiniRatingInfo::Response& answer) {
    _miniRatingInfo = answer.mini_rating_info();
    _miniRatingReset.emplace(_miniRatingInfo->backtimer());
    TimeController::registerQuestion({this, &RatingManager::updateMiniRatings}, *_miniRatingReset);
    raise(MINI_RATINGS_UPDATED);
    _miniRatingsIndicator->setChanges(_miniRatingInfo->is_active() && !_miniRatingInfo->is_in_mini_rating());
    if (!_miniRatingInfo->has_reward())
        _rewardPause.setCountdown(0); // The next race's will be another one.
    else if (_rewardPause.countdown() > 0)
        TimeController::registerCountdownCompleteHandler({this, &RatingManager::updateMiniRatings}, _rewardPause);
    else if (!ContentLockManager::getInstance().isLocked(ContentLockConsts::MINI_RATING))
        PopupWindowManager::getInstance().addPopupToQueue(
            PopupWindowTypes::TYPE_MINI_RATINGS_REWARDS, {this, &RatingManager::showMiniRatingRewards});
}

void RatingManager::showMiniRatingRewards(const Turn& turn) {
    if (!_miniRatingInfo || !_miniRatingInfo->has_reward())
        return; // It was taken since.
    const auto params = std::make_shared<BaseScreenParams>();
    params->closeCallback = [turn] { turn.complete(); };
    ScreenManager::getInstance().openScreenByName(ScreenNames::MINI_RATINGS_REWARDS, params);
}

void RatingManager::takeMiniRatingRewards(
    platform::Callback<void(int position, int points, const Rewards& rewards)> succeeded, Handler failed) {
    using Response = rating::takeMiniRatingReward::Response;
    ServerRequester::ask<rating::takeMiniRatingReward>(
        whileAlive([this, succeeded = std::move(succeeded)](Response& answer) {
            if (_miniRatingInfo)
                _miniRatingInfo->set_has_reward(false);
            succeeded(answer.position(), answer.points(), answer.rewards());
        }),
        whileAlive([this, failed = std::move(failed)] {
            _rewardPause.setCountdown(REWARD_PAUSE);
            TimeController::registerCountdownCompleteHandler({this, &RatingManager::updateMiniRatings}, _rewardPause);
            failed();
        }));
}

int RatingManager::findPlayerMiniRatingPlace() const {
    if (!_miniRatingInfo)
        return -1;
    const auto& all = _miniRatingInfo->top_users();
    const auto own = std::ranges::find(all, UserManager::getInstance().userId(), &rating::UserMiniRating::user_id);
    return own == all.end() ? -1 : int(own - all.begin()) + 1;
}

// --- Achievements ---

void RatingManager::updateUnlockedRatingAchievements() {
    ServerRequester::ask<rating::getUnlockedRatingAchievements>(
        whileAlive([this](const rating::getUnlockedRatingAchievements::Response& answer) {
            const auto& all = answer.unlocked_achievements();
            _areAllRewardsTaken = std::ranges::all_of(all, &rating::UnlockedRatingAchievement::rewards_taken);
            _unlockedAchievements.clear();
            for (const auto& each : all)
                _unlockedAchievements[each.achievement_id()] = each;
            raise(UNLOCKED_ACHIEVEMENTS_CHANGED);
        }));
}

void RatingManager::takeRatingAchievementRewards(int achievementId, Handler succeeded, Handler failed) {
    rating::takeRatingAchievementRewards::Request request;
    request.set_achievement_id(achievementId);
    ServerRequester::ask<rating::takeRatingAchievementRewards>(request,
        whileAlive([achievementId, succeeded = std::move(succeeded)] {
            succeeded();
            const auto achievement = dic().getRatingAchievement(achievementId);
            if (!achievement)
                return;
            corelib::Properties properties{{"achievement_id", achievementId}};
            data::RewardsUtils::getResourcesData(achievement->rewards()).addToLogProperties(properties, "received");
            UserProperties::sendEvent("rating", "reward taken", properties);
        }),
        std::move(failed));
}

const rating::UnlockedRatingAchievement* RatingManager::getUnlockedRatingAchievement(int achievementId) const {
    const auto found = _unlockedAchievements.find(achievementId);
    return found == _unlockedAchievements.end() ? nullptr : &found->second;
}

} // namespace game::managers
