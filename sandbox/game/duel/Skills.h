#pragma once

#include <array>
#include <cstddef>

namespace sandbox::duel {

/// Amounts by the numbers of the dictionary's skills; as a list, entry i belongs to skill i + 1.
template <class Id, size_t NUMBER>
class AmountsBy {
public:
    static constexpr size_t COUNT = NUMBER;

    int& operator[](Id id) { return _amounts[size_t(id) - 1]; }
    int operator[](Id id) const { return _amounts[size_t(id) - 1]; }
    auto begin() { return _amounts.begin(); }
    auto end() { return _amounts.end(); }
    auto begin() const { return _amounts.begin(); }
    auto end() const { return _amounts.end(); }
    bool operator==(const AmountsBy&) const = default;

    /// Calls it with each skill that has an amount.
    template <class Function>
    void forEach(const Function& function) const {
        for (size_t i = 0; i < COUNT; ++i) {
            if (_amounts[i] != 0)
                function(Id(i + 1), _amounts[i]);
        }
    }

private:
    std::array<int, COUNT> _amounts{};
};

/// What a duelist is made of.
enum class Skill {
    WILL = 4,
    ATTACK = 5,
    SHIELD = 6,
    MAX_HEALTH = 7,
    HEALING = 8,
    MAX_SHIELD = 9,
    RAGE = 12,
    MAX_MANA = 14,
    MANA = 15,
    HEALTH = 16,
    MAX_RAGE = 19,
    STUN = 20,
    PARALYSIS = 21,
};
using Skills = AmountsBy<Skill, 24>;

/// What a spell is made of while a duel lasts.
enum class SpellSkill { COOLDOWN = 1, SILENCE = 3, TURNS_TO_WAIT = 4, DELAY = 5 };
using SpellSkills = AmountsBy<SpellSkill, 5>;

} // namespace sandbox::duel
