#include "sandbox/game/duel/Opponent.h"

#include "sandbox/game/duel/Valuation.h"

#include <algorithm>
#include <functional>

namespace sandbox::duel {

namespace {

constexpr size_t FAVOURITES = 3; ///< So many options are thought through.
constexpr int HEAVY_BLOW = 25;
constexpr int WEAK = 30;
constexpr int SPEECHES = 3; ///< For each feeling.
enum Emotions { HELLO = 1, WELL_DONE, HAHA, OUCH, HMM, GOOD_DUEL };

void best(auto& options, size_t most) {
    most = std::min(most, options.size());
    std::ranges::partial_sort(options, options.begin() + ptrdiff_t(most), std::ranges::greater(),
        [](const auto& option) { return option.worth; });
    options.resize(most);
}

void carryOut(Duel& duel, const Opponent::Move& move) {
    if (move.kind == Opponent::Move::Kind::SWAP)
        duel.swap(move.position, move.other);
    else
        duel.cast(move.spell, move.position);
}

} // namespace

std::optional<Opponent::Strength> Opponent::strengthNamed(std::string_view name) {
    for (const auto& [word, strength] :
        {std::pair("forgiving", Strength::FORGIVING), {"careful", Strength::CAREFUL}, {"cunning", Strength::CUNNING}})
        if (name == word)
            return strength;
    return std::nullopt;
}

Opponent::Move Opponent::think(const Duel& duel) {
    const Duel known = duel.foresee();
    const bool isAbsent = _strength == Strength::CAREFUL && _dice.roll(4) == 0;
    Move move = _strength == Strength::CUNNING                 ? plan(known)
                : _strength == Strength::FORGIVING || isAbsent ? playAlong(known)
                                                               : takeTheBest(known);
    move.thinkingMilliseconds = 1000 + _dice.roll(2000); // Who casts before he swaps thinks twice.
    return move;
}

// A cast is worth what the swap after it makes of it, and a swap not what it leaves to the other.
Opponent::Move Opponent::plan(const Duel& known) const {
    auto swaps = weighSwaps(known);
    best(swaps, FAVOURITES);
    for (auto& swap : swaps)
        swap.worth -= worthOfReply(known, swap.move);
    best(swaps, 1);

    auto casts = weighCasts(known);
    for (auto& cast : casts) {
        Duel after = known;
        carryOut(after, cast.move);
        auto next = weighSwaps(after);
        best(next, 1);
        if (!next.empty())
            cast.worth = next.front().worth - worthOfReply(after, next.front().move);
    }
    best(casts, 1);
    const double present = swaps.empty() ? Valuation::of(known, _userId) : swaps.front().worth;
    if (!casts.empty() && casts.front().worth > present + 0.5)
        return casts.front().move;
    return swaps.empty() ? Move() : swaps.front().move;
}

// What looks good at first sight.
Opponent::Move Opponent::takeTheBest(const Duel& known) {
    auto casts = weighCasts(known);
    best(casts, 1);
    if (!casts.empty() && casts.front().worth > Valuation::of(known, _userId) + 2 + _dice.roll(6))
        return casts.front().move;
    auto swaps = weighSwaps(known);
    for (auto& swap : swaps)
        swap.worth += _dice.roll(8);
    best(swaps, 1);
    return swaps.empty() ? Move() : swaps.front().move;
}

// It makes any line, rather not of swords, and casts a spell when it comes to its mind.
Opponent::Move Opponent::playAlong(const Duel& known) {
    auto options = weighSwaps(known);
    if (_dice.roll(5) == 0) {
        const auto casts = weighCasts(known);
        options.insert(options.end(), casts.begin(), casts.end());
    }
    const auto isMerciful = [&](const Option& option) {
        return option.worth < Valuation::VICTORY || _strength != Strength::FORGIVING;
    };
    if (std::ranges::any_of(options, isMerciful))
        std::erase_if(options, std::not_fn(isMerciful));
    if (options.empty())
        return {};
    std::ranges::sort(options, {}, &Option::worth);
    return options[size_t(_dice.roll(int(options.size() + 1) / 2))].move;
}

std::vector<Opponent::Option> Opponent::weighSwaps(const Duel& known) const {
    std::vector<Option> options;
    for (const auto& [moved, other] : known.field().findEffectiveSwaps()) {
        if (known.checkSwap(_userId, moved, other) != Refusal::NONE)
            continue;
        Duel after = known;
        after.swap(moved, other);
        options.push_back(
            {{.kind = Move::Kind::SWAP, .position = moved, .other = other}, Valuation::of(after, _userId)});
    }
    return options;
}

// Of each spell, where it is aimed best.
std::vector<Opponent::Option> Opponent::weighCasts(const Duel& known) const {
    std::vector<Option> options;
    const auto& spells = known.duelist(_userId).spells;
    for (const auto& spell : spells) {
        const auto* rule = known.rules().findSpell(spell.key.spellId);
        const bool isAimed = rule->findAimed(known.duelist(_userId).skills, known.opponentOf(_userId).skills);
        std::vector<Option> aims;
        for (int i = 0; i < (isAimed ? Field::SIZE * Field::SIZE : 1); ++i) {
            const Position position{i % Field::SIZE, i / Field::SIZE};
            if (known.checkCast(_userId, spell.key, position) != Refusal::NONE)
                continue;
            Duel after = known;
            after.cast(spell.key, position);
            aims.push_back(
                {{.kind = Move::Kind::CAST, .position = position, .spell = spell.key}, Valuation::of(after, _userId)});
        }
        best(aims, 2);
        options.insert(options.end(), aims.begin(), aims.end());
    }
    return options;
}

// What the other can make of the field that a swap leaves.
double Opponent::worthOfReply(const Duel& known, const Move& move) const {
    Duel after = known;
    carryOut(after, move);
    after.endTurn();
    after.startTurn();
    if (after.isOver())
        return 0;
    const int otherId = after.opponentOf(_userId).userId;
    const double present = Valuation::of(after, otherId);
    double most = 0;
    for (const auto& [moved, other] : after.field().findEffectiveSwaps()) {
        if (after.checkSwap(otherId, moved, other) != Refusal::NONE)
            continue;
        Duel reply = after;
        reply.swap(moved, other);
        most = std::max(most, Valuation::of(reply, otherId) - present);
    }
    return std::min(most, 40.0) * 0.5; // New cells come as well: no reply is certain.
}

std::optional<Opponent::Expression> Opponent::feel(const Duel& duel) {
    const int health = duel.duelist(_userId).skills[Skill::HEALTH];
    const int otherHealth = duel.opponentOf(_userId).skills[Skill::HEALTH];
    const bool isFirst = _lastHealth < 0;
    const int lost = std::exchange(_lastHealth, health) - health;
    const int struck = std::exchange(_lastOtherHealth, otherHealth) - otherHealth;
    if (isFirst)
        return express(duel, HELLO, "");
    if (duel.isOver()) // Whoever has lost is gone by then.
        return duel.winnerId() == _userId ? express(duel, GOOD_DUEL, "") : std::nullopt;
    if (duel.turnNumber() < _quietUntilTurn)
        return std::nullopt;
    if (lost >= HEAVY_BLOW)
        return express(duel, _dice.roll(2) == 0 ? WELL_DONE : OUCH, "hurt");
    if (struck >= HEAVY_BLOW)
        return express(duel, HAHA, "proud");
    if (lost > 0 && health < WEAK)
        return express(duel, HMM, "weak");
    return std::nullopt;
}

// Not always, and not often: who talks all the time is no company.
std::optional<Opponent::Expression> Opponent::express(const Duel& duel, int emotionId, const std::string& words) {
    if (_dice.roll(3) == 0)
        return std::nullopt;
    _quietUntilTurn = duel.turnNumber() + 3 + _dice.roll(4);
    if (words.empty() || _dice.roll(2) == 0)
        return Expression{.emotionId = emotionId};
    return Expression{.textKey = "duel.speech." + words + "." + std::to_string(1 + _dice.roll(SPEECHES))};
}

} // namespace sandbox::duel
