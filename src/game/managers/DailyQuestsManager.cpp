#include "game/managers/DailyQuestsManager.h"

#include "game/managers/UserManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/ScreenManager.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::managers {

namespace daily = proto::daily;
using navigation::ScreenManager;

namespace {

constexpr int MODULE = daily::ModId::MODULE_ID;
constexpr double LONGEST_WAIT_FOR_REWARD = 3;

} // namespace

DailyQuestsManager& DailyQuestsManager::getInstance() {
    static const auto instance = platform::create<DailyQuestsManager>();
    return *instance;
}

void DailyQuestsManager::initInstance() {
    GameManager::initInstance();
    UserProperties::addPart({this, &DailyQuestsManager::getPropertiesForLogging});
}

void DailyQuestsManager::handleInit() {
    listenToServer(MODULE, daily::EventIds::DAILY_QUEST_COMPLETED, {this, &DailyQuestsManager::handleQuestsCompleted});
    listen(ScreenManager::getInstance(), ScreenManager::SCREEN_CHANGED, {this, &DailyQuestsManager::stopWaiting});
    listen(UserManager::getInstance(), UserManager::RESOURCES_CHANGED, {this, &DailyQuestsManager::stopWaiting});
    completeInit();
}

void DailyQuestsManager::handleDeinit() {
    stopWaiting();
    _dailyQuests.clear();
    _updateCountdown.reset();
}

void DailyQuestsManager::updateQuests() {
    ServerRequester::ask<daily::getDailyQuestsAndTimer>({this, &DailyQuestsManager::handleQuests});
}

void DailyQuestsManager::handleQuests(const daily::getDailyQuestsAndTimer::Response& answer) {
    _dailyQuests = {answer.daily_quests().begin(), answer.daily_quests().end()};
    _updateCountdown.emplace(int(answer.update_backtimer()));
    // Who is at home at midnight, or comes back in the morning, would go on with yesterday's.
    toolkit::TimeController::registerQuestion({this, &DailyQuestsManager::updateQuests}, *_updateCountdown);
    updateIndicator();
    UserProperties::send(getPropertiesForLogging());
    raise(QUESTS_UPDATED);
}

void DailyQuestsManager::requestFinishDailyQuest(int questId) {
    daily::finishDailyQuest::Request request;
    request.set_quest_id(questId);
    _awaitedReward.begin({}, LONGEST_WAIT_FOR_REWARD);
    ServerRequester::ask<daily::finishDailyQuest>(
        request, {this, [this, questId] { handleQuestFinished(questId); }}, {this, &DailyQuestsManager::stopWaiting});
}

void DailyQuestsManager::handleQuestFinished(int questId) {
    if (const auto quest = find(questId); quest != _dailyQuests.end())
        _dailyQuests.erase(quest);
    updateIndicator();
    UserProperties::send(getPropertiesForLogging());
    UserProperties::sendEvent("quest", "finished", {{"quest_id", questId}});
    raise(QUEST_FINISHED, questId);
    raise(QUESTS_UPDATED);
}

void DailyQuestsManager::handleQuestsCompleted(const daily::DailyQuestCompletedEvent& event) {
    for (const int questId : event.completed_quests()) {
        const auto quest = find(questId);
        if (quest == _dailyQuests.end())
            continue;
        quest->set_is_completed(true);
        raise(QUEST_COMPLETED, questId);
    }
    updateIndicator();
}

std::vector<DailyQuestsManager::DailyQuest>::iterator DailyQuestsManager::find(int questId) {
    return std::ranges::find(_dailyQuests, questId, &DailyQuest::quest_id);
}

void DailyQuestsManager::updateIndicator() {
    _completedQuestsIndicator->setChanges(std::ranges::any_of(_dailyQuests, &DailyQuest::is_completed));
}

corelib::Properties DailyQuestsManager::getPropertiesForLogging() const {
    corelib::Value::List ids;
    for (const auto& quest : _dailyQuests)
        ids.emplace_back(quest.quest_id());
    return {{"current_quests_count", _dailyQuests.size()}, {"current_quests", ids}};
}

} // namespace game::managers
