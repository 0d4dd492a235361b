#include "tests/game/main/DuelClient.h"

#include "game/combat/CombatView.h"
#include "game/combat/players/CombatHintContainer.h"
#include "game/combat/players/LongEffectView.h"
#include "game/combat/speech/CombatEmotionPreview.h"
#include "game/combat/speech/CombatEmotionsPlayer.h"
#include "game/combat/tutorial/TutorialHintCastSpell.h"
#include "game/combat/tutorial/TutorialHintSwapCells.h"
#include "game/navigation/ScreenManager.h"
#include "game/ui/buttons/PlayButton.h"
#include "proto/dictionary/campaign.pb.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <cstdlib>

namespace tests {

using display::Point;
using game::combat::BaseSpellView;
using game::combat::Combat;
using game::combat::CombatField;
using game::combat::FieldModel;
using game::combat::Position;
using game::navigation::ScreenManager;

namespace {

constexpr int LONGEST_DUEL = 1'500; // Seconds.

/// So many stones burst in the line through this one; 0 when it makes none.
int lineThrough(const FieldModel& field, Position at) {
    const int kind = field.cellId(at);
    const auto run = [&](int dx, int dy) {
        int length = 0;
        for (Position next{at.x + dx, at.y + dy}; kind && field.cellId(next) == kind; next.x += dx, next.y += dy)
            ++length;
        return length;
    };
    const int longest = std::max(run(-1, 0) + run(1, 0), run(0, -1) + run(0, 1));
    return longest >= 2 ? longest + 1 : 0;
}

Point middleOf(const CombatField& field, Position place) {
    constexpr double SIZE = CombatField::SIZE / double(FieldModel::NUM_COLUMNS);
    return field.localToGlobal({(place.x + 0.5) * SIZE, (FieldModel::NUM_LINES - place.y - 0.5) * SIZE});
}

} // namespace

int DuelClient::wished(const char* name, int otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

bool DuelClient::isOwnTurn() {
    return isInGame() && Combat::getCurrent()->controller()->isLeftPlayerTurn();
}

/// A new level, a new look, the question how he likes the game: one after another, until he is left alone.
void DuelClient::attendToNews() {
    for (int most = 0; most < 10; ++most) {
        run(2);
        if (isShown("Do you like the game?")) { // The back key does not close this one.
            tap(990, 530);
            tap("Tell");
            run(0.5);
            tap("Later");
            pause();
        }
        closeWindows();
        ASSERT_TRUE(goHome()) << screen();
        pause();
        if (screen() == "main" && !toolkit::PopupOrganizer::hasOpenObjects())
            return;
    }
    ADD_FAILURE() << "there is always something more:\n" << shownText();
}

void DuelClient::enterArena() {
    attendToNews();
    for (const char* next : {"user", "pvpMatcher"}) { // PLAY, and PLAY again.
        const auto* play = findView<game::ui::PlayButton>(display->stage());
        ASSERT_TRUE(play) << screen();
        tapView(*play);
        ASSERT_TRUE(runToScreen(next)) << screen() << "\n" << shownText();
    }
    ASSERT_TRUE(runUntil(isInGame)) << screen();
}

void DuelClient::tapView(const display::DisplayObject& view) {
    const auto place = view.bounds(&display->stage());
    tap(place.x + place.width / 2, place.y + place.height / 2);
}

// --- What he does ---

bool DuelClient::followHint() {
    const auto* hint = findView<game::combat::TutorialHint>(display->stage());
    if (!hint)
        return false;
    const auto* view = findView<game::combat::CombatView>(display->stage());
    const auto record = hint->record();
    const auto place = [&](int index) {
        return middleOf(*view->fieldView(), {record->parameters(index), record->parameters(index + 1)});
    };
    if (dynamic_cast<const game::combat::TutorialHintSwapCells*>(hint)) {
        drag(place(1), place(3));
    } else if (dynamic_cast<const game::combat::TutorialHintCastSpell*>(hint)) {
        tapView(*view->spellsView()->getSpellView(record->parameters(1)));
        pause();
        takePicture("tutorial_cast_" + std::to_string(record->hint_id()));
        const auto& told = *view->combatHintContainer();
        if (!told.spellModel()) // It did not open: the line may be broken.
            return true;
        if (told.spellModel()->fieldTemplateData())
            tap(place(2).x, place(2).y);
        else
            tapView(*told.castButton());
    } else {
        tap(860, 700);
    }
    return true;
}

void DuelClient::act() {
    const auto* field = findView<CombatField>(display->stage());
    if (!field || !isInGame())
        return;
    if (followHint())
        return;
    const int mood = below(100);
    if (mood < 4)
        expressEmotion();
    else if (mood < 10)
        lookAround();
    else if (isOwnTurn() && (mood < 40 || !castSpell(*field)))
        makeMove(*field);
}

std::optional<DuelClient::Move> DuelClient::findMove(const FieldModel& field) {
    std::vector<std::pair<int, Move>> moves;
    for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
        for (int y = 0; y < FieldModel::NUM_LINES; ++y)
            for (const Position other : {Position{x + 1, y}, Position{x, y + 1}}) {
                FieldModel after = field;
                after.swap({x, y}, other);
                const int stones = lineThrough(after, {x, y}) + lineThrough(after, other);
                if (FieldModel::contains(other) && stones > 0)
                    moves.push_back({stones, {{x, y}, other}});
            }
    if (moves.empty())
        return {};
    return isPlayingWell ? std::ranges::max(moves, {}, [](const auto& move) { return move.first; }).second
                         : moves[size_t(below(int(moves.size())))].second;
}

void DuelClient::makeMove(const CombatField& field) {
    auto move = findMove(Combat::getCurrent()->model()->field());
    if (!isPlayingWell && below(6) == 0) // It may bring nothing.
        move = {{below(5), below(6)}, {}}, move->second = {move->first.x + 1, move->first.y};
    if (!move)
        return;
    const Point from = middleOf(field, move->first);
    const Point to = middleOf(field, move->second);
    if (below(3)) {
        drag(from, to);
        return;
    }
    tap(from.x, from.y);
    tap(to.x, to.y);
}

/// False when there is nothing to cast.
bool DuelClient::castSpell(const CombatField& field) {
    auto spells = findViews<BaseSpellView>(display->stage());
    std::erase_if(
        spells, [](const auto* view) { return !view->isActiveState() || !view->spellModel()->isLeftPlayer(); });
    if (spells.empty())
        return false;
    const auto* view = spells[size_t(below(int(spells.size())))];
    const auto spell = view->spellModel();
    // A session that begins anew meanwhile takes them away.
    const std::shared_ptr<const platform::Object> held[]{view->shared_from_this(), field.shared_from_this()};
    tapView(*view);
    run(0.5);
    if (!isInGame() || held[0]->isDisposed() || held[1]->isDisposed())
        return true;
    if (spell->fieldTemplateData()) {
        const int margin = isPlayingWell ? 2 : -1; // One beside the field gives the spell up.
        const int places = FieldModel::NUM_COLUMNS - 2 * margin;
        const Point aim = middleOf(field, {margin + below(places), margin + below(places)});
        tap(aim.x, aim.y);
    } else if (const auto* hints = findView<game::combat::CombatHintContainer>(display->stage());
               hints && below(2) && hints->castButton()->hasVisibleArea()) {
        tapView(*hints->castButton());
    } else {
        tapView(*view);
    }
    return true;
}

/// Touches something that tells of itself, whoever's turn it is.
void DuelClient::lookAround() {
    const auto touch = [this](const auto& views) {
        if (!views.empty())
            tapView(*views[size_t(below(int(views.size())))]);
    };
    if (below(2))
        touch(findViews<BaseSpellView>(display->stage()));
    else
        touch(findViews<game::combat::LongEffectView>(display->stage()));
    run(0.5);
    tap(860, 60);
}

void DuelClient::expressEmotion() {
    const auto* emotions = findView<game::combat::CombatEmotionsPlayer>(display->stage());
    if (!emotions)
        return;
    tapView(*emotions);
    const auto choice = findViews<game::combat::CombatEmotionPreview>(display->stage()); // The duel may be over.
    if (!choice.empty())
        tapView(*choice[size_t(below(std::min(4, int(choice.size()))))]);
}

// --- A whole duel ---

bool DuelClient::playToTheEnd(const std::function<void()>& eachSecond) {
    for (int second = 0; second < LONGEST_DUEL; ++second) {
        if ((screen() == "combatResults" || screen() == "pveResults" || screen() == "main") && !Combat::hasCurrent())
            return true;
        if (eachSecond)
            eachSecond();
        act();
        pause();
    }
    return false;
}

void DuelClient::missNews(double seconds) {
    webHost.close();
    gameHost->cutLines();
    server->setMute(true);
    run(seconds);
    gameHost->cutLines(); // A line that is tried without the files' host has lost the news, too.
    server->setMute(false);
    webHost.open();
}

void DuelClient::leaveResult() {
    ASSERT_TRUE(runUntil([this] { return isTouchable(); }));
    if (screen() == "combatResults") {
        pause();
        closeWindows(); // Rewards may have brought a new level.
        tap(860, 540);
    }
    ASSERT_TRUE(runUntil([this] {
        if (screen() == "miniRatingsProgress" || screen() == "combatResults")
            tap(860, 540); // The back key does not close them.
        return goHome(3);  // The ladder stays open while there is something to take.
    })) << screen();
}

} // namespace tests
