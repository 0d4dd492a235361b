#include "sandbox/game/duel/Duel.h"

#include "proto/Dictionary.h"

#include <gtest/gtest.h>

#include <fstream>

namespace sandbox::duel {

namespace {

std::shared_ptr<const Rules> rules() {
    static const auto rules = [] {
        std::ifstream file(DICTIONARIES_FOLDER "/dictionary_en.bin", std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        return std::make_shared<const Rules>(*proto::Dictionary::read(bytes).dictionary);
    }();
    return rules;
}

} // namespace

TEST(Duel, endsWithSomebodysLastBlow) {
    Duel duel(rules(), rules()->duelist(1, 1), rules()->duelist(2, 2), 7);
    duel.start();
    while (!duel.isOver()) {
        duel.startTurn();
        for (int i = 0; duel.canAct(); ++i) {
            const Position place{i / 2 % Field::SIZE, i / 2 / Field::SIZE};
            const Position next = i % 2 ? Position{place.x + 1, place.y} : Position{place.x, place.y + 1};
            if (duel.checkSwap(duel.ownerId(), place, next) == Refusal::NONE)
                duel.swap(place, next);
        }
        duel.endTurn();
    }
    EXPECT_EQ(duel.opponentOf(duel.winnerId()).skills[Skill::HEALTH], 0);
}

} // namespace sandbox::duel
