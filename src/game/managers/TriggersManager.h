#pragma once

#include "corelib/Properties.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"

#include <map>

namespace google::protobuf {
template <typename Element>
class RepeatedPtrField;
}
namespace proto::common {
class Restriction;
}
namespace proto::main {
class TriggerValue;
class TriggerValuesChangedEvent;
} // namespace proto::main

namespace game::managers {

/// Triggers that the client itself asks for.
struct TriggerConsts {
    static constexpr int DAYS_IN_GAME = 6;
    static constexpr int COMBAT_TOTAL_COUNT = 7;
    static constexpr int COMBAT_WIN_COUNT = 14;
    static constexpr int CURRENT_LEVEL = 95;
    static constexpr int CAMPAIGN_ID = 97;
    static constexpr int COMBAT_WIN_SERIES_MAX = 178;
    static constexpr int MONEY_SPENT = 489;
    static constexpr int TOURNAMENT_ATTEMPTS_COMPLETED = 706;
    static constexpr int REGISTRATION_TIMESTAMP = 1096;
    static constexpr int A_B_TEST_NUMBER = 1277;
    static constexpr int CHESTS_OPENED_TODAY = 2030;
};

/// Counters and flags that the server keeps of the player, each under the id of a trigger: level, fights won, money
/// spent. Much of the game opens with them.
class TriggersManager : public GameManager {
public:
    static constexpr std::string_view TRIGGERS_CHANGED = "triggersChanged";

    using TriggerList = google::protobuf::RepeatedPtrField<proto::main::TriggerValue>;
    using Restrictions = google::protobuf::RepeatedPtrField<proto::common::Restriction>;
    using Values = std::map<int, int>;

    static TriggersManager& getInstance();

    /// 0 for what the server never told.
    int getTriggerValue(int triggerId) const;
    void setTriggerValue(int triggerId, int newValue);
    bool checkRestriction(const proto::common::Restriction& restriction) const;
    bool checkRestrictions(const Restrictions& restrictions) const;

    /// All of them, from the answer that a session begins with.
    void setTriggerValues(const TriggerList& triggerValues);
    void setUserId(int userId) { _userId = userId; }

    void requestGetTriggerValues();
    void requestGetTriggerValuesForUser(int userId, platform::Callback<void(const Values&)> callback);

    corelib::Properties getPropertiesForLogging() const;

protected:
    TriggersManager() = default;
    void initInstance() override;
    void handleInit() override;
    void handleDeinit() override;

private:
    void handleValuesChanged(const proto::main::TriggerValuesChangedEvent& event);
    void mergeValues(const Values& values);
    void deliverChanges();

    int _userId = 0; ///< The player.
    Values _triggerValuesById;
};

} // namespace game::managers
