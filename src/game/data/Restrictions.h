#pragma once

namespace proto::common {
class Restriction;
}

namespace game::data {

/// Conditions on the counters that the server keeps of a player.
class Restrictions {
public:
    static bool isSatisfied(const proto::common::Restriction& restriction, int triggerValue);

    /// All of them; `valueOf` gives the player's value of a trigger.
    template <class List, class ValueOf>
    static bool areSatisfied(const List& restrictions, ValueOf valueOf) {
        for (const auto& restriction : restrictions) {
            if (!isSatisfied(restriction, valueOf(restriction.trigger_id())))
                return false;
        }
        return true;
    }
};

} // namespace game::data
