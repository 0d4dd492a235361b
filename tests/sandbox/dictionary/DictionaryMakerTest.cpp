#include "sandbox/dictionary/maker/DictionaryMaker.h"

#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/dictionary.pb.h"
#include "proto/dictionary/media.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "sandbox/dictionary/maker/SpellWords.h"

#include <gmock/gmock.h>

using sandbox::dictionary::DictionaryMaker;
using testing::ElementsAre;

namespace {

constexpr const char* ART = R"({"arts": [{"name": "drop", "u": "a/drop.png", "v": 7, "w": 70, "h": 70}],
                               "sounds": [{"name": "drop", "u": "a/drop.wav", "v": 1}]})";

std::vector<std::string> problemsOf(const std::string& text) {
    DictionaryMaker maker(ART, "en");
    maker.make({{"cells.txt", text}});
    return maker.problems();
}

} // namespace

TEST(DictionaryMaker, namesFileAndLineOfWhatIsWrong) {
    const struct {
        std::string text;
        std::string problem;
    } cases[] = {
        {"sells 1", "cells.txt:1: There is no table sells"},
        {"cells 1\n  tidle Mana", "cells.txt:2: Cell has no field tidle"},
        {"cells 1\n\n# Again\ncells 1", "cells.txt:4: There are two cells 1"},
        {"cells 1\n  title Mana\n  title Manna", "cells.txt:3: title is set twice"},
        {"cells 1\n  picture @drip", "cells.txt:2: There is no picture drip"},
        {"cells 1\n  cell_group 1 2", "cells.txt:2: There is no cells 2"},
        {"spells 1\n  show_on_caster maybe", "cells.txt:2: show_on_caster can't be \"maybe\""},
        {"medals 1\n  medal_ranks 1\n    rewards RICHES 5", "cells.txt:3: reward_id can't be \"RICHES\""},
        {"  title Mana", "cells.txt:1: This line belongs to no record"},
        {"text button.back", "cells.txt:1: A name, = and a value belong here"},
    };
    for (const auto& [text, problem] : cases)
        EXPECT_THAT(problemsOf(text), ElementsAre(problem)) << text;
}

TEST(DictionaryMaker, spellsTellTheirNumbersOfEachLevel) {
    const struct {
        const char* description;
        std::vector<int> damages;
        const char* told;
    } cases[] = {
        {"Strikes for $(damage)$!", {18, 20, 22}, "Strikes for 18/20/22 (by level)!"},
        {"Strikes for $(damage)$", {3, 3}, "Strikes for 3"},
        {"$(damage:% more)$ for $(turns:ход,хода,ходов)$", {5, 4}, "5/4% more (by level) for 3 хода"},
        {"$(damage)$, again $(damage)$", {1, 2, 2}, "1/2/2 (by level), again 1/2/2"},
    };
    for (const auto& [description, damages, told] : cases) {
        proto::main::DictionaryData data;
        auto& byLevel = *data.add_texts();
        byLevel.set_name("spell.by_level");
        byLevel.set_text("(by level)");
        auto& spell = *data.add_spells();
        spell.set_title("Lunge");
        spell.set_description(description);
        spell.add_mod_effects(7);
        auto& effect = *data.add_modifying_effects();
        effect.set_effect_id(7);
        auto& mark = *data.add_item_artikuls();
        mark.set_spell_id(spell.spell_id());
        mark.set_description("Hurts: $(damage)$");
        for (const int damage : damages) {
            spell.add_levels();
            auto& level = *effect.add_levels();
            level.add_effect_skills(3); // Turns.
            proto::Amounts::add(*level.mutable_mod_effect_user_skills()->mutable_mods(), 16, -damage);
        }
        std::vector<std::string> problems;
        sandbox::dictionary::SpellWords(data, problems).write();
        EXPECT_EQ(spell.description(), told);
        EXPECT_EQ(effect.title(), "Lunge") << "it has no words of its own";
        EXPECT_EQ(effect.description(), told);
        EXPECT_THAT(mark.description(), testing::StartsWith("Hurts: " + std::to_string(damages[0])));
        EXPECT_THAT(problems, ElementsAre());
    }
    EXPECT_THAT(problemsOf("spells 4\n  description Heals $(health)$\n  levels 1"),
        ElementsAre("Spell 4 has no number named health"));
}

TEST(DictionaryMaker, readsWhatARecordSays) {
    // Of a whole dictionary much more is asked; here it is enough that nothing else is missing.
    DictionaryMaker maker(ART, "ru");
    std::string text = R"(
parameter auth.nick_regexp = ^[a-z]{3,16}$
text button.back = Back | Назад
medals 4
    title   Winner | Победитель
    icon    @drop
    medal_ranks 1
        restrictions  14 3
        rewards       RESOURCES COINS:5 SHATTERS:2
triggers 14
)";
    const auto fill = [&](const std::string& table, int most) {
        for (int id = 1; id <= most; ++id)
            text += table + " " + std::to_string(id) + "\n";
    };
    fill("user_skills", 51);
    fill("spell_skills", 5);
    fill("effect_skills", 7);
    fill("resources", 11);
    fill("services", 2);

    const auto reading = proto::Dictionary::read(maker.make({{"all.txt", text}}));
    ASSERT_THAT(maker.problems(), ElementsAre());
    EXPECT_EQ(reading.dictionary->texts.find("button.back")->text(), "Назад");
    const auto medal = reading.dictionary->medals.find(4);
    EXPECT_EQ(medal->title(), "Победитель");
    EXPECT_EQ(medal->icon(), R"({"h":70,"u":"a/drop.png","v":7,"w":70})");
    EXPECT_EQ(medal->medal_ranks(0).restrictions(0).lower_bound(), 3);
    EXPECT_THAT(medal->medal_ranks(0).rewards(0).params(), ElementsAre(5, 0, 0, 0, 0, 0, 2));
    EXPECT_TRUE(reading.dictionary->arts.find("drop")) << "each picture is a record by itself";
}
