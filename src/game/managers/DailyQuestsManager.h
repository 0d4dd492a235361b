#pragma once

#include "corelib/Properties.h"
#include "corelib/ServerTime.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/core/Waiting.h"
#include "proto/daily.pb.h"

#include <memory>
#include <optional>
#include <vector>

namespace game::managers {

/// What there is to do today. The server says which quests there are and when one is done; the player takes what it
/// brings, and it is gone.
class DailyQuestsManager : public GameManager {
public:
    static constexpr std::string_view QUESTS_UPDATED = "questsUpdated";
    static constexpr std::string_view QUEST_FINISHED = "questFinished";   ///< With its id.
    static constexpr std::string_view QUEST_COMPLETED = "questCompleted"; ///< With its id.

    using DailyQuest = proto::daily::getDailyQuestsAndTimer::response::DailyQuest;

    static DailyQuestsManager& getInstance();

    const std::vector<DailyQuest>& dailyQuests() const { return _dailyQuests; }
    /// The server has told them, and it is still the same day.
    bool areQuestsKnown() const { return _updateCountdown && _updateCountdown->countdown() > 0; }
    /// Until there are others; nothing before the first answer.
    const std::optional<corelib::CountdownData>& updateCountdown() const { return _updateCountdown; }
    /// A reward can be taken.
    ManagerChangesIndicator& completedQuestsIndicator() { return *_completedQuestsIndicator; }

    void updateQuests();
    void refresh() override { updateQuests(); }
    /// Its reward comes as an event, or with the balance. Until then the player sees that he was heard.
    void requestFinishDailyQuest(int questId);

    corelib::Properties getPropertiesForLogging() const;

protected:
    DailyQuestsManager() = default;
    void initInstance() override;
    void handleInit() override;
    void handleDeinit() override;

private:
    void handleQuests(const proto::daily::getDailyQuestsAndTimer::Response& answer);
    void handleQuestFinished(int questId);
    void handleQuestsCompleted(const proto::daily::DailyQuestCompletedEvent& event);
    std::vector<DailyQuest>::iterator find(int questId);
    void updateIndicator();
    void stopWaiting() { _awaitedReward.end(); }

    std::vector<DailyQuest> _dailyQuests;
    std::optional<corelib::CountdownData> _updateCountdown;
    std::shared_ptr<ManagerChangesIndicator> _completedQuestsIndicator = platform::create<ManagerChangesIndicator>();
    core::Waiting _awaitedReward;
};

} // namespace game::managers
