#pragma once

#include "corelib/ServerTime.h"
#include "display/FrameClock.h"
#include "game/core/GameManager.h"

#include <memory>
#include <optional>
#include <string>

namespace proto::main {
class Activity;
class activity_Request;
} // namespace proto::main

namespace game::managers {

/// What the player was doing, as the server says, when the session began.
class ActivityData {
public:
    explicit ActivityData(const proto::main::Activity& activity);

    /// A value of `proto::common::Activities`.
    int activityId() const { return _activityId; }
    /// The search for an opponent; null when there was none.
    const proto::main::activity_Request* matchingInfo() const { return _matchingInfo.get(); }
    /// How long it may still take, if there is a limit.
    const std::optional<corelib::CountdownData>& matchingTimer() const { return _matchingTimer; }
    std::string toString() const;

private:
    int _activityId;
    std::shared_ptr<const proto::main::activity_Request> _matchingInfo;
    std::optional<corelib::CountdownData> _matchingTimer;
};

/// Asks the server at the start what the player is in the middle of, so that a fight can go on after a restart.
class ActivityManager : public GameManager {
public:
    static constexpr std::string_view ACTIVITY_CHANGED = "activityChanged";

    static ActivityManager& getInstance();

    /// Null before the answer, and once the player has come back from the fight.
    const std::shared_ptr<const ActivityData>& activityData() const { return _activityData; }
    /// Asks again; "activityChanged" tells when it is known.
    void requestActivity();

protected:
    ActivityManager() = default;
    void handleInit() override;
    void handleDeinit() override;

private:
    static constexpr int AMBIGUOUS_STATE_LIMIT = 10;
    static constexpr double REPEAT_DELAY = 0.5;

    /// The player has seen how the fight ended: the server may forget it.
    void requestClearUserState();
    void handleActivity(const proto::main::Activity& activity);

    std::shared_ptr<const ActivityData> _activityData;
    int _ambiguousStateCounter = 0;
    display::Scheduled _repeat;
};

} // namespace game::managers
