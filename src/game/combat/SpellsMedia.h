#pragma once

#include "proto/combat.pb.h"

#include <memory>
#include <set>
#include <string>
#include <vector>

namespace proto::main::dictionaryData {
class Spell;
}

namespace game::combat {

/// Keeps an animation loaded as long as anybody holds it.
class PreloadedAnimation {
public:
    /// The same for all who ask; null for an empty link.
    static std::shared_ptr<const PreloadedAnimation> of(const std::string& dicLink, bool isUrgent = false);

    explicit PreloadedAnimation(std::string dicLink) : _dicLink(std::move(dicLink)) {}
    ~PreloadedAnimation();
    PreloadedAnimation(const PreloadedAnimation&) = delete;
    PreloadedAnimation& operator=(const PreloadedAnimation&) = delete;

private:
    std::string _dicLink;
};

/// What is seen and heard when some spells are cast, kept ready.
class SpellsMedia {
public:
    void add(const proto::main::dictionaryData::Spell& spell);
    /// Its effects have animations of their own.
    bool hasEffectAnimations(int spellId) const { return _spellsWithEffectAnimations.contains(spellId); }

private:
    bool addAnimation(const std::string& dicLink);

    std::vector<std::shared_ptr<const PreloadedAnimation>> _animations;
    std::set<int> _spellsWithEffectAnimations;
};

} // namespace game::combat
