#pragma once

#include "game/screens/events/BaseEventScreen.h"

namespace game::screens {

/// What the player has got, as cards under the event's title.
class EventWithRewardsScreen : public BaseEventScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_WITH_REWARDS;
    using Rewards = std::vector<proto::common::Reward>;

protected:
    EventWithRewardsScreen() = default;
    void addContent(toolkit::SimpleGroup& area) override;
    /// Those of the event, if there is no better way to know.
    virtual Rewards getRewards() const;
    /// "received_items", and each resource by its name.
    static void addReceived(corelib::Properties& properties, const Rewards& rewards);
};

} // namespace game::screens
