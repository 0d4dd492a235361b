#pragma once

#include <array>
#include <cstddef>

namespace sandbox::duel {

/// What a duelist is made of, by the numbers of the dictionary's user skills.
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

/// Amounts by skill; as a list, entry i belongs to skill i + 1.
class Skills {
public:
    static constexpr size_t COUNT = 24;

    int& operator[](Skill skill) { return _amounts[size_t(skill) - 1]; }
    int operator[](Skill skill) const { return _amounts[size_t(skill) - 1]; }
    auto begin() { return _amounts.begin(); }
    auto end() { return _amounts.end(); }
    auto begin() const { return _amounts.begin(); }
    auto end() const { return _amounts.end(); }
    bool operator==(const Skills&) const = default;

    /// Calls it with each skill that has an amount.
    template <class Function>
    void forEach(const Function& function) const {
        for (size_t i = 0; i < COUNT; ++i) {
            if (_amounts[i] != 0)
                function(Skill(i + 1), _amounts[i]);
        }
    }

private:
    std::array<int, COUNT> _amounts{};
};

/// What a spell is made of while a duel lasts, by the numbers of the dictionary's spell skills.
enum class SpellSkill { COOLDOWN = 1, SILENCE = 3, TURNS_TO_WAIT = 4, DELAY = 5 };

class SpellSkills {
public:
    int& operator[](SpellSkill skill) { return _amounts[size_t(skill) - 1]; }
    int operator[](SpellSkill skill) const { return _amounts[size_t(skill) - 1]; }
    auto begin() { return _amounts.begin(); }
    auto end() { return _amounts.end(); }
    auto begin() const { return _amounts.begin(); }
    auto end() const { return _amounts.end(); }
    bool operator==(const SpellSkills&) const = default;

private:
    std::array<int, 5> _amounts{};
};

} // namespace sandbox::duel
