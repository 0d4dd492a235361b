#include "display/TextField.h"
#include "game/combat/model/CombatSkills.h"
#include "game/combat/players/CombatSpellHint.h"
#include "game/combat/players/FieldTemplateHint.h"
#include "game/combat/speech/CombatEmotionsList.h"
#include "game/dictionary/DictionariesManager.h"
#include "platform/device/Device.h"
#include "proto/dictionary/duel.pb.h"
#include "tests/game/combat/DuelStage.h"
#include "tests/game/main/DuelClient.h"

namespace tests {

using game::combat::CombatSkills;
using game::combat::SpellModel;

class SpellsTest : public DuelStage {
protected:
    /// One spell in each state that it can have, with potions, a rune and a pet.
    GameInfo spellsInAllStates() const {
        auto info = gameInfo();
        auto& user = *info.mutable_players(0);
        for (const int spellId : {11, 12, 13, 14, 15})
            addSpell(user, spellId);
        const auto setSkill = [&](int index, int skillId, int value) {
            auto& spell = *user.mutable_spells(index);
            while (spell.spell_skills_size() < skillId)
                spell.add_spell_skills(0);
            spell.set_spell_skills(skillId - 1, value);
        };
        setSkill(1, proto::combat::SpellSkills::SS_CURR_COOLDOWN, 3);
        setSkill(2, proto::combat::SpellSkills::SS_SILENCE, 1);
        addSpell(user, 71, 201, 3);
        addSpell(user, 72, 202, 12);
        addSpell(user, 81, 301);
        addSpell(user, 91, 401);
        addSpell(*info.mutable_players(1), 93, 403);
        info.set_current_user_id(user.user_id());
        info.set_current_phase(proto::combat::CombatPhase::CPH_USER_ACTION);
        info.set_turn_backtimer(30'000);
        return info;
    }

    /// All that is to be read lies inside, and nothing over anything else.
    static void expectRoom(const toolkit::SmartDisplayObjectContainer& hint, const std::string& title) {
        std::vector<display::Rectangle> places;
        findTexts(hint, hint, places);
        ASSERT_FALSE(places.empty());
        for (size_t i = 0; i < places.size(); i++) {
            EXPECT_LE(places[i].bottom(), hint.height()) << title;
            EXPECT_LE(places[i].right(), hint.width()) << title;
            for (size_t j = 0; j < i; j++)
                EXPECT_TRUE(places[i].intersection(places[j]).isEmpty()) << title;
        }
    }
    static void findTexts(const display::Container& container, const display::DisplayObject& space,
        std::vector<display::Rectangle>& places) {
        for (const auto& child : container.children())
            if (!child->hasVisibleArea())
                continue;
            else if (dynamic_cast<const display::TextField*>(child.get()))
                places.push_back(child->bounds(&space));
            else if (const auto* inner = dynamic_cast<const display::Container*>(child.get()))
                findTexts(*inner, space, places);
    }

    game::combat::SpellsView& spells() const { return *view->spellsView(); }
    void tapSpell(int number) {
        const auto spell = spells().getSpellView(number);
        const auto place = spell->localToGlobal({spell->width() / 2, spell->height() / 2});
        tap(place.x, place.y);
        run(0.3);
    }
};

TEST_F(SpellsTest, aSpellSaysWhyItCannotBeCast) {
    start();
    ASSERT_TRUE(runToHome());
    showDuel(spellsInAllStates());
    run(3);
    const char* const said[] = {"Cast", "3 turns", "Not possible now", "Show where on the field it should strike"};
    for (int i = 0; i < 4; i++) {
        tapSpell(i + 1);
        takePicture("spells_hint_" + std::to_string(i + 1));
        EXPECT_TRUE(isShown(said[i])) << said[i] << " of " << shownText();
    }
    tapSpell(1);
    view->setActionsAllowed(false);
    EXPECT_TRUE(isShown("It is your opponent's turn"));
    change(true, CombatSkills::MANA, -40);
    EXPECT_TRUE(isShown("Mana 24")) << shownText();

    const auto& pet = *view->playersView()->rightPlayer()->petView();
    for (const int mana : {-40, 40}) {
        change(false, CombatSkills::MANA, mana);
        EXPECT_EQ(pet.isActiveState(), mana > 0) << "The opponent's is awake when it could act";
    }
}

TEST_F(SpellsTest, whoTapsOnCastsNothingThatHeHasNotChosen) {
    start();
    ASSERT_TRUE(runToHome());
    showDuel(spellsInAllStates());
    run(3);
    std::vector<int> casts;
    server->on<proto::combat::castSpell>(
        [&](auto&, const auto& request, auto&) { casts.push_back(int(request.spell_key().spell_id())); });
    tapSpell(1);
    const auto& button = *view->combatHintContainer()->castButton();
    const auto place = button.localToGlobal({button.width() / 2, button.height() / 2});
    for (int i = 0; i < 4; ++i)
        touch(place.x, place.y);
    run(1);
    EXPECT_EQ(casts, std::vector{11}) << "the pet stands below that button";
}

TEST_F(SpellsTest, aDoubleTapCastsNothingThatNobodyHasRead) {
    start();
    ASSERT_TRUE(runToHome());
    showDuel(spellsInAllStates());
    run(3);
    int casts = 0;
    server->on<proto::combat::castSpell>([&](auto&, const auto&, auto&) { ++casts; });
    const auto middleOf = [](const toolkit::SmartDisplayObjectContainer& shown) {
        return shown.localToGlobal({shown.width() / 2, shown.height() / 2});
    };
    tapSpell(1);
    const auto pet = middleOf(*view->combatHintContainer()->castButton()); // It comes below the finger.
    view->deselectSpell();
    const auto potion = middleOf(*findView<game::combat::ConsumableView>(*view));
    for (const auto& [name, place] :
        {std::pair("spell", middleOf(*spells().getSpellView(1))), {"potion", potion}, {"pet", pet}}) {
        casts = 0;
        for (int i = 0; i < 2; ++i) {
            touch(place.x, place.y);
            run(0.1);
        }
        EXPECT_TRUE(isShown("Cast")) << name;
        run(1);
        EXPECT_EQ(casts, 0) << name;
        touch(place.x, place.y);
        run(1);
        EXPECT_EQ(casts, 1) << name << ": who has seen it casts it by another tap";
    }
}

TEST_F(SpellsTest, itsWindowAndTheEmotionsTakeTurns) {
    start();
    ASSERT_TRUE(runToHome());
    showDuel(spellsInAllStates());
    run(3);
    const auto shown = [this] {
        return std::string(isShown("Cast") ? "spell " : "") +
               (findView<game::combat::CombatEmotionsList>(*view)->visible() ? "emotions" : "");
    };
    tapSpell(1);
    EXPECT_EQ(shown(), "spell ");
    tap(202, 1030); // The player's emotions.
    run(0.3);
    takePicture("spells_emotions");
    EXPECT_EQ(shown(), "emotions");
    finger(platform::PointerEvent::DOWN, {1710, 600});
    run(1);
    finger(platform::PointerEvent::CANCEL, {1710, 600}); // The hand only rests there, and another finger chooses.
    EXPECT_EQ(shown(), "emotions");
    tapSpell(1);
    EXPECT_EQ(shown(), "spell ");
}

TEST_F(SpellsTest, anAimAppearsOnTheFieldAndNoSwapIsShownMeanwhile) {
    start();
    ASSERT_TRUE(runToHome());
    auto info = spellsInAllStates();
    for (const auto& [row, column] : {std::pair(0, 0), {0, 1}, {1, 2}}) // One more step makes it a line.
        info.mutable_field()->mutable_rows(row)->mutable_cells(column)->set_cell_id(1);
    showDuel(info);
    run(3);
    const auto isHandShown = [this] { return findView<game::combat::HintPointerSwipe>(*view)->visible(); };
    view->fieldView()->showHint();
    EXPECT_TRUE(isHandShown());
    tapSpell(4);
    EXPECT_FALSE(isHandShown());

    const auto isAimShown = [this] {
        const auto frames = findViews<game::combat::TemplateBorder>(*view);
        const bool isFrameShown = std::ranges::any_of( // The spell's hint has one too.
            frames, [this](const auto* frame) { return frame->parent()->parent() == view.get(); });
        return isFrameShown || !findViews<game::combat::TemplateBackground>(*view->fieldView()).empty();
    };
    const auto pointAt = [this](display::Point point) {
        const auto place = display->toWindow(view->fieldView()->localToGlobal(point));
        platform::PointerEvent event(platform::PointerEvent::MOVE, place.x, place.y);
        window->dispatchEvent(event);
        run(0.1);
    };
    EXPECT_FALSE(isAimShown()) << "he has only touched the spell";
    pointAt({-200, 200});
    EXPECT_FALSE(isAimShown());
    pointAt({200, 200});
    EXPECT_TRUE(isAimShown());
    takePicture("spells_aimed");

    view->deselectSpell();
    EXPECT_TRUE(isHandShown()) << "now he may swap again";
}

TEST_F(SpellsTest, aPotionLessIsCounted) {
    start();
    ASSERT_TRUE(runToHome());
    auto info = gameInfo();
    addSpell(*info.mutable_players(0), 71, 201, 38);
    showDuel(info);
    run(1);
    EXPECT_TRUE(isShown("38")) << shownText();

    const auto potion = model().instantPlayers().leftPlayer().spells().consumables().front();
    proto::combat::playerChanges::SpellChanges drunk;
    *drunk.mutable_spell_key() = potion->spellKey();
    drunk.set_cast_count(37);
    potion->applyChanges(drunk);
    EXPECT_TRUE(isShown("37")) << "as ready as before: " << shownText();
    drunk.clear_cast_count();
    potion->applyChanges(drunk);
    EXPECT_TRUE(isShown("37")) << "nothing is told of how many are left";
}

TEST_F(SpellsTest, everyHintHasRoomForItsTexts) {
    for (const char* language : {"en", "ru"}) {
        platform::Device::setLanguage(language);
        start(2340, 1080);
        ASSERT_TRUE(runToHome());
        auto info = spellsInAllStates();
        for (auto& player : *info.mutable_players()) {
            addLongEffect(player, 1, 130, 3);
            addLongEffect(player, 2, 330, 60);
            addRunes(player);
        }
        showDuel(info);
        run(2);
        change(true, CombatSkills::STUN, 1);
        change(false, CombatSkills::SHIELD, 2);
        change(false, CombatSkills::HEALTH, -76);
        change(false, CombatSkills::SPLASHES, 2);
        change(true, CombatSkills::MANA, 40);
        change(true, CombatSkills::ATTACK, 4);
        run(0.65);
        takePicture(std::string("all_states_") + language);
        run(1);
        tapSpell(2);
        takePicture(std::string("spells_phone_") + language);
        tapSpell(4);
        takePicture(std::string("spells_aim_") + language);
        for (const auto& child : view->combatHintContainer()->children())
            if (const auto* aimed = dynamic_cast<const game::combat::FieldTemplateHint*>(child.get()))
                expectRoom(*aimed, "a column to aim at");
        tapSpell(4);
        const auto hint = display->stage().add<game::combat::CombatSpellHint>();
        auto spells = game::dic().dictionary()->spells.all();
        const auto wordy = std::make_shared<proto::main::dictionaryData::Spell>(*spells.front());
        for (int i = 0; i < 3; ++i) // Other servers tell more.
            wordy->set_description(wordy->description() + " " + spells[3]->description());
        spells.push_back(wordy);
        for (const auto& record : spells) {
            proto::combat::playerInfo::Spell spell;
            spell.mutable_spell_key()->set_spell_id(record->spell_id());
            spell.set_level(1);
            hint->showSpell(*platform::create<SpellModel>(spell, SpellModel::TYPE_SPELL, true, record));
            hint->showErrorCooldown(12);
            hint->updateSize();
            expectRoom(*hint, record->title());
        }
        takePicture(std::string("spells_wordy_") + language);
        hint->removeFromParent(true);
        endDuel();
        stop();
    }
}

TEST_F(SpellsTest, whoWantsHisPetAfterASpellGetsIt) {
    start();
    ASSERT_TRUE(runToHome());
    showDuel(spellsInAllStates());
    run(3);
    server->on<proto::combat::castSpell>([](auto&, const auto&, auto&) {});
    tapSpell(1);
    const auto& button = *view->combatHintContainer()->castButton();
    const auto cast = button.localToGlobal({button.width() / 2, button.height() / 2});
    touch(cast.x, cast.y);
    const auto& pet = *view->playersView()->leftPlayer()->petView();
    const auto area = pet.touchArea();
    const auto place = pet.localToGlobal({area.x + area.width / 2, area.y + area.height / 2});
    int taps = 0;
    for (; taps < 10 && !isShown("Cast"); ++taps) {
        run(0.2);
        touch(place.x, place.y);
    }
    EXPECT_LE(taps, 3) << "however impatient he is";
}

} // namespace tests
