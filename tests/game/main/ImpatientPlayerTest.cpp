#include "display/TextField.h"
#include "display/VectorTextField.h"
#include "game/combat/model/CheaterManager.h"
#include "game/core/Core.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/MedalsManager.h"
#include "game/managers/ShopManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/buttons/BigGreenButton.h"
#include "game/ui/buttons/PlayButton.h"
#include "game/ui/windows/FatalErrorPopup.h"
#include "platform/Random.h"
#include "platform/Timer.h"
#include "proto/combat.pb.h"
#include "tests/game/main/BothSides.h"
#include "tests/game/main/DuelClient.h"
#include "toolkit/popup/PopupContainer.h"

#include <deque>

namespace tests {

using game::core::Core;
using game::managers::ItemsManager;
using game::managers::MedalsManager;
using game::managers::ShopManager;
using game::managers::SlotsManager;
using game::managers::UserManager;
using namespace game::navigation;
using sandbox::game::GameServer;

/// Somebody who taps on whatever he sees, and taps on for as long as nothing seems to happen, while lines break and
/// what the server told is lost. The server tells what he has done and paid; at rest both sides must know the same.
///
/// What he does depends on his seed alone. DUEL_SEED=100 DUEL_COUNT=50 lets fifty others play, the first with seed 100.
/// When a new line lets him go before the managers have asked anew, nearly all of them pay twice, 1 to 6 among them.
class ImpatientPlayerTest : public DuelClient, public testing::WithParamInterface<int> {
public:
    static auto seeds() {
        const int first = wished("DUEL_SEED", 1);
        return testing::Range(first, first + wished("DUEL_COUNT", 2));
    }

protected:
    struct Button {
        std::string words; ///< All that can be read on it: what it does, and the price.
        display::Point place;
        bool isGreen = false;     ///< It does what its screen is for.
        bool isReachable = false; ///< Nothing lies above it.
    };

    void SetUp() override;
    void TearDown() override;

    /// Where there is something to do.
    void goSomewhere();
    void tapOnSomething();
    void goToArena();
    void duel();
    void rest();

private:
    static constexpr const char* SHOP_TABS[]{
        ShopScreenTabs::CHESTS, ShopScreenTabs::CONSUMABLES, ShopScreenTabs::SLOTS};
    static constexpr const char* OTHER_SCREENS[]{ScreenNames::USER, ScreenNames::MEDALS, ScreenNames::MAIN};

    void open(const char* name, std::shared_ptr<BaseScreenParams> params = {});
    template <class List>
    const auto& anyOf(const List& list) {
        return *(std::begin(list) + below(int(std::size(list))));
    }

    std::vector<Button> buttons() const;
    Button choose(const std::vector<Button>& buttons);
    void insistOn(const Button& button);
    std::string signs() const;
    bool isStillThere(const Button& button) const;
    void breakLine();
    bool isQuiet() const { return Core::exists() && isTouchable() && !Core::connection().areAnswersAwaited(); }

    void hearOf(const GameServer::Deed& deed);
    void remember(const std::string& step);
    sandbox::game::Player& player() { return *server->findPlayer(UserManager::getInstance().userId()); }

    platform::Timer _frames;
    std::deque<std::string> _steps;   ///< The latest.
    std::optional<std::string> _wish; ///< What could be read on the button that he has tapped on.
    std::string _lastDeed;            ///< What the server has done since.
};

/// He has something of everything.
void ImpatientPlayerTest::SetUp() {
    provoke("Error while downloading file"); // A line breaks; what did not come is asked for again.
    dice.seed(unsigned(GetParam()));
    platform::Random::seed(uint64_t(GetParam()));
    const int former = 200'000 + GetParam(); // The client knows the players of other tests: he is none of them.
    server->players().emplace(former, sandbox::game::Player::newcomer(former));
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    auto& rich = player();
    rich.balance = {100'000, 3'000, 100, 100, 5, 3, 250, 100, 500, 300, 0};
    rich.contentLock.clear();
    rich.items.clear();
    for (const int artikulId : {111, 112, 113, 114, 115, 201, 202, 203, 301, 302, 303, 401, 501, 502, 503})
        rich.items.push_back({int(rich.items.size()) + 100, artikulId, artikulId < 200 ? 200 : 5});
    Core::reinit();
    ASSERT_TRUE(runToHome()) << shownText();
    server->setWitness([this](const auto& deed) { hearOf(deed); });
    _frames.startRepeating(100, [this] {
        constexpr double ENOUGH = 15; // For him, and much faster.
        window->setFrameRate(std::min(window->frameRate(), ENOUGH));
    });
}

void ImpatientPlayerTest::TearDown() {
    std::string steps;
    for (const auto& step : _steps)
        steps += "\n" + step;
    RecordProperty("what_he_did_before_it", steps);
    RecordProperty("the_same_again",
        "DUEL_SEED=" + std::to_string(GetParam()) + " DUEL_COUNT=1 ./test game_main '*ImpatientPlayerTest*'");
}

// --- What he does ---

void ImpatientPlayerTest::goSomewhere() {
    const auto& items = ItemsManager::getInstance();
    const auto rune = items.getAnyRune();
    const auto pet = items.getAnyPet();
    const int where = below(10);
    if (where < 3)
        open(ScreenNames::UPGRADE_SPELL, std::make_shared<UpgradeSpellScreenParams>(anyOf(items.equipment())));
    else if (where == 3)
        open(ScreenNames::SHOP, std::make_shared<ShopScreenParams>(anyOf(SHOP_TABS)));
    else if (where == 4)
        open(ScreenNames::BUY_ITEM,
            std::make_shared<BuyItemScreenParams>(anyOf(ShopManager::getInstance().premiumItems())));
    else if (where == 5 && !items.chests().empty())
        open(ScreenNames::OPEN_CHEST, std::make_shared<OpenChestScreenParams>(anyOf(items.chests())));
    else if (where == 6 && rune)
        open(ScreenNames::RUNES, std::make_shared<RunesScreenParams>(*rune));
    else if (where == 7 && pet)
        open(ScreenNames::PETS, std::make_shared<PetsScreenParams>(*pet));
    else
        open(anyOf(OTHER_SCREENS));
}

void ImpatientPlayerTest::open(const char* name, std::shared_ptr<BaseScreenParams> params) {
    remember(std::string("goes to ") + name);
    ScreenManager::getInstance().openScreenByName(name, std::move(params));
    runUntil([&] { return screen() == name && isQuiet(); }, 10);
    run(0.5);
}

void ImpatientPlayerTest::tapOnSomething() {
    std::vector<Button> reachable;
    const auto look = [&] {
        reachable = buttons();
        std::erase_if(reachable, [](const auto& button) { return !button.isReachable; });
        return !reachable.empty();
    };
    runUntil(look, 3); // Something may be moving.
    if (reachable.empty())
        insistOn({"", {860, 540}}); // "Touch to continue"
    else
        insistOn(choose(reachable));
    EXPECT_TRUE(runUntil([this] { return isQuiet(); }, 40)) << "nothing can be touched";
}

ImpatientPlayerTest::Button ImpatientPlayerTest::choose(const std::vector<Button>& buttons) {
    std::vector<Button> green;
    std::ranges::copy_if(buttons, std::back_inserter(green), &Button::isGreen);
    return anyOf(green.empty() || below(4) == 0 ? buttons : green);
}

void ImpatientPlayerTest::insistOn(const Button& button) {
    remember("taps on \"" + button.words + "\"");
    _wish = button.words;
    _lastDeed.clear();
    const int64_t begun = loop.now();
    const bool isNewsLost = below(2);
    int64_t breaksAt = isNewsLost || below(2) ? begun + below(1'500) : 0;
    const std::string before = signs();
    server->setMute(isNewsLost);
    touch(button.place.x, button.place.y);
    while (loop.now() < begun + 5'000 && signs() == before && isStillThere(button)) {
        if (breaksAt && loop.now() >= breaksAt) {
            breaksAt = 0;
            breakLine();
        }
        if (below(2))
            touch(button.place.x, button.place.y);
        run(0.1);
    }
    if (breaksAt)
        breakLine();
    setLine("mobile");
}

/// What was told and not heard is lost. Whoever comes back waits a little for his first answers.
void ImpatientPlayerTest::breakLine() {
    remember("the line breaks");
    const int delay = below(1'000);
    gameHost->setLine({.leastDelay = delay, .mostDelay = delay});
    gameHost->cutLines();
    server->setMute(false);
}

/// By this he sees that something has happened: a window, the wheels, his money, a medal's next rank. That there is no
/// line tells him nothing.
std::string ImpatientPlayerTest::signs() const {
    const auto& stage = display->stage();
    const size_t windows =
        findViews<toolkit::PopupContainer>(stage).size() - findViews<game::ui::FatalErrorPopup>(stage).size();
    int ranks = 0;
    for (const auto& [id, medal] : MedalsManager::getInstance().medalsById())
        ranks += medal.rankId;
    return std::to_string(windows) + (SlotsManager::getInstance().wheelSpinningNow() ? " spinning " : " ") +
           UserManager::getInstance().resources().toString() + " " + std::to_string(ranks);
}

/// Where it was, and with the same words.
bool ImpatientPlayerTest::isStillThere(const Button& button) const {
    return std::ranges::any_of(buttons(), [&](const auto& each) {
        return each.words == button.words && std::abs(each.place.x - button.place.x) < 3 &&
               std::abs(each.place.y - button.place.y) < 3;
    });
}

std::vector<ImpatientPlayerTest::Button> ImpatientPlayerTest::buttons() const {
    constexpr double HEADER = 100; // It leads elsewhere.
    std::vector<Button> found;
    for (const auto* button : findViews<toolkit::ButtonComponent>(display->stage())) {
        const auto area = button->bounds(&display->stage());
        const display::Point middle{area.x + area.width / 2, area.y + area.height / 2};
        if (middle.y < HEADER)
            continue;
        std::string words;
        for (const auto* field : findViews<display::TextField>(*button))
            words += field->text() + " ";
        for (const auto* field : findViews<display::VectorTextField>(*button))
            words += field->text() + " ";
        found.push_back({words, middle, dynamic_cast<const game::ui::BigGreenButton*>(button) != nullptr,
            button->enabled() && display->stage().hitTest(middle, true) == button});
    }
    return found;
}

void ImpatientPlayerTest::goToArena() {
    open(ScreenNames::USER);
    if (const auto* play = findView<game::ui::PlayButton>(display->stage()))
        tapView(*play);
    runUntil([] { return screen() == ScreenNames::PVP_MATCHER; }, 10);
}

void ImpatientPlayerTest::duel() {
    remember("duels");
    _wish.reset(); // Results want taps, too.
    ASSERT_TRUE(runUntil(isInGame)) << screen();
    for (int second = 0; second < 8; ++second) {
        act();
        if (below(4) == 0)
            breakLine();
        run(1);
    }
    setLine("mobile");
    using Action = proto::combat::adminCombatAction::request::ActionType;
    game::combat::CheaterManager::getInstance().requestAdminCombatAction(Action::WIN);
    EXPECT_TRUE(playToTheEnd()) << screen();
    runUntil([this] {
        if (!screen().ends_with("Results"))
            return true;
        tap(860, 540);
        return false;
    });
}

void ImpatientPlayerTest::rest() {
    remember("rests");
    std::string differences;
    EXPECT_TRUE(runUntil(
        [&] {
            run(1);
            return isQuiet() && (differences = differencesBetween(*server)).empty();
        },
        15))
        << differences;
}

// --- What the server knows of it ---

void ImpatientPlayerTest::hearOf(const GameServer::Deed& deed) {
    const std::string what = deed.name + " (" + deed.request + ")";
    std::string price, aMomentAgo;
    for (const int amount : deed.price)
        if (amount != 0) {
            price += " " + std::to_string(amount);
            aMomentAgo += " " + std::to_string(amount + 1);
        }
    remember("    the server does " + what + (price.empty() ? "" : " for" + price));
    if (!_wish)
        return;
    if (std::exchange(_lastDeed, what) == what) // What is put on and taken off again he sees.
        ADD_FAILURE() << what << " was done twice, and he had seen nothing happen";
    const std::string words = " " + *_wish;
    const auto isRead = [&](const std::string& cost) { return words.find(cost + " ") != std::string::npos; };
    const bool getsCheaper = deed.name == "OpenUnlockedContainer"; // While he waits, also under his finger.
    if (!isRead(price) && !(getsCheaper && isRead(aMomentAgo)))
        ADD_FAILURE() << what << " has cost" << price << ", and he had tapped on \"" << *_wish << "\"";
}

void ImpatientPlayerTest::remember(const std::string& step) {
    constexpr size_t ENOUGH = 30;
    _steps.push_back(std::to_string(loop.now() / 100 / 10.0).substr(0, 5) + " s, " + screen() + ": " + step);
    if (_steps.size() > ENOUGH)
        _steps.pop_front();
}

TEST_P(ImpatientPlayerTest, PaysOnceForWhatHeSeesAndKnowsWhatTheServerKnows) {
    for (int step = 1; step <= 40 && !HasFailure(); ++step) {
        if (below(3) == 0)
            goSomewhere();
        tapOnSomething();
        if (step == 20)
            goToArena();
        if (screen() == ScreenNames::PVP_MATCHER || isInGame())
            duel();
        if (step % 8 == 0)
            rest();
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ImpatientPlayerTest, ImpatientPlayerTest::seeds(), testing::PrintToStringParamName());

} // namespace tests
