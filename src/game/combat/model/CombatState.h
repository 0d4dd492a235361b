#pragma once

#include "corelib/ServerTime.h"
#include "platform/Events.h"

#include <memory>
#include <optional>

namespace game::combat {

struct CombatUserData;

/// How far the player is on the way from the search to the result. There is one for the process; only `Combat` sets it.
class CombatState : public platform::EventDispatcher {
public:
    static constexpr std::string_view CHANGE = "change";

    enum Id { OUT, IDLE, REQUEST, MATCHING, PREPARING, GAME, RESULT };

    /// What is known while the player waits.
    struct Waiting {
        corelib::CountdownData countdown{};
        /// Once there is one.
        std::shared_ptr<const CombatUserData> opponent{};
    };

    Id currentStateId() const { return _id; }
    /// Null but in MATCHING and PREPARING.
    const Waiting* waiting() const { return _waiting ? &*_waiting : nullptr; }

    void setCurrentState(Id id, std::optional<Waiting> waiting = {});

protected:
    CombatState() = default;

private:
    Id _id = OUT;
    std::optional<Waiting> _waiting;
};

} // namespace game::combat
