#include "tests/sandbox/duel/DuelFixture.h"

#include "proto/Dictionary.h"
#include "sandbox/Files.h"

namespace sandbox::duel {

const proto::Dictionary& dictionary() {
    static const auto dictionary =
        proto::Dictionary::read(readFile(DICTIONARIES_FOLDER "/dictionary_en.bin")).dictionary;
    return *dictionary;
}

std::shared_ptr<const Rules> rules() {
    static const auto rules = std::make_shared<const Rules>(dictionary());
    return rules;
}

Field field(std::string_view lowestRow) {
    const std::string rows = std::string(lowestRow) + "sahmrs" // The lowest row first.
                                                      "hmrsah"
                                                      "rsahmr"
                                                      "ahmrsa"
                                                      "mrsahm";
    Field field;
    for (int i = 0; i < Field::SIZE * Field::SIZE; ++i)
        field.set({i % Field::SIZE, i / Field::SIZE}, int(std::string_view(" mrsah").find(rows[size_t(i)])));
    return field;
}

Duel duelOf(Classes mine, Classes yours, const Field& field) {
    std::array duelists{rules()->duelist(mine, ME), rules()->duelist(yours, YOU)};
    for (auto& duelist : duelists)
        duelist.skills[Skill::MANA] = duelist.skills[Skill::MAX_MANA];
    Duel duel(rules(), duelists[0], duelists[1], 7, {.field = field, .firstUserId = ME});
    duel.startTurn();
    return duel;
}

PhaseChanges nextTurn(Duel& duel) {
    duel.endTurn();
    return duel.startTurn();
}

} // namespace sandbox::duel
