#include "sandbox/game/duel/Toll.h"

#include <algorithm>

namespace sandbox::duel {

namespace {

constexpr int SUM = 0;

class Account {
public:
    std::vector<Toll> tolls;

    void add(const PlayerChanges& changes, int effectId = SUM) {
        for (const auto& change : changes)
            count(change, effectId);
    }
    void add(const FieldChanges& changes) {
        for (const auto& action : changes.actions)
            if (const auto* popped = std::get_if<CellsPopped>(&action))
                add(popped->players);
    }
    void add(const std::vector<AppliedEffect>& effects) {
        for (const auto& effect : effects) {
            // Fire and rain are told when what they send has reached him.
            const bool isStrikingAtOnce = !effect.isOfField && effect.longEffectId == 0;
            add(effect.players, isStrikingAtOnce ? effect.effectId : SUM);
            add(effect.field);
        }
    }
    void add(const std::vector<TriggeredEffect>& effects) {
        for (const auto& effect : effects)
            count(effect, effect.effectId);
    }

private:
    template <class Change>
    void count(const Change& change, int effectId) {
        const int health = change.delta[Skill::HEALTH] - change.excess;
        const bool isShieldBroken = change.delta[Skill::SHIELD] < 0;
        if (health == 0 && !isShieldBroken)
            return;
        Toll& toll = find(change.userId, effectId);
        (health < 0 ? toll.wounds : toll.healing) += std::abs(health);
        toll.isShieldBroken = toll.isShieldBroken || isShieldBroken;
    }

    Toll& find(int userId, int effectId) {
        const auto known = std::ranges::find_if(
            tolls, [&](const Toll& each) { return each.userId == userId && each.effectId == effectId; });
        return known == tolls.end() ? tolls.emplace_back(Toll{.userId = userId, .effectId = effectId}) : *known;
    }
};

template <class... Parts>
std::vector<Toll> sum(const Parts&... parts) {
    Account account;
    (account.add(parts), ...);
    return account.tolls;
}

} // namespace

std::vector<Toll> Toll::of(const TurnDone& turn) {
    return sum(turn.field, turn.effects, turn.triggered);
}

std::vector<Toll> Toll::of(const SpellCast& cast) {
    return sum(cast.players, cast.effects, cast.triggered);
}

std::vector<Toll> Toll::of(const PhaseChanges& changes) {
    return sum(changes.players, changes.effects, changes.triggered);
}

} // namespace sandbox::duel
