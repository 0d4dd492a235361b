#include "display/Display.h"
#include "game/combat/model/CheaterManager.h"
#include "game/combat/model/Combat.h"
#include "game/core/Core.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/combat.pb.h"
#include "tests/game/main/UnluckyClient.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <cstdlib>
#include <deque>

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#else
#include <malloc.h>
#endif

namespace tests {

using display::Point;
using game::combat::Combat;
using game::combat::CombatState;
using game::core::Core;
using game::navigation::ScreenManager;
using game::navigation::ScreenNames;
using toolkit::ButtonComponent;

namespace {

int wished(const char* name, int otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

size_t usedMemory() {
#ifdef __SANITIZE_ADDRESS__
    return __sanitizer_get_current_allocated_bytes();
#else
    const auto heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
#endif
}

} // namespace

/// Somebody who touches everything and has no idea what it is for, the same for each seed. ROBOT_MINUTES=600 lets him
/// play for ten hours of the client's clock, ROBOT_SEED=7 begins differently.
class RobotTest : public UnluckyClient {
protected:
    RobotTest() : UnluckyClient(unsigned(wished("ROBOT_SEED", 1))) {}

    struct Button {
        std::string name;
        Point place;
    };

    /// All that a finger would reach now.
    std::vector<Button> buttons() const {
        std::vector<Button> found;
        collect(display->stage(), found);
        return found;
    }

    void doSomething() {
        const auto reachable = buttons();
        const int choice = below(100);
        if (choice < 80 && !reachable.empty()) {
            const auto& button = leastKnown(reachable);
            ++_touched[button.name];
            remember(button.name);
            touch(button.place.x, button.place.y);
        } else if (choice < 88) {
            const Point place = somewhere();
            remember("tap at " + std::to_string(int(place.x)) + ", " + std::to_string(int(place.y)));
            touch(place.x, place.y);
        } else if (choice < 95) {
            remember("drag");
            drag(somewhere(), somewhere());
        } else if (choice < 97) {
            remember("back");
            press(platform::Key::BACK);
        } else if (choice < 98) {
            remember("home"); // Or he would stay among the shop's many buttons.
            for (int i = 0; i < 6 && ScreenManager::getInstance().currentScreenName() != ScreenNames::MAIN; ++i) {
                press(platform::Key::BACK);
                run(0.6);
            }
        } else if (choice < 99) {
            letSomethingHappen();
        } else {
            remember("the line breaks");
            if (gameHost)
                gameHost->cutLines();
        }
        run(below(4) ? below(400) / 1000.0 : below(3));
    }

    /// The player can do something, or will soon.
    bool isStuck() {
        if (isTouchable() && !buttons().empty())
            _lastFreeTime = loop.now();
        return loop.now() - _lastFreeTime > LONGEST_WAIT;
    }

    /// The least that was held on the home screen in each quarter of an hour: it has the same things on it every time.
    void watchMemory() {
        if (ScreenManager::getInstance().currentScreenName() != ScreenNames::MAIN || !isTouchable())
            return;
        const auto quarter = size_t((loop.now() - _begin) / 900'000);
        if (quarter >= leastMemory.size())
            leastMemory.resize(quarter + 1, SIZE_MAX);
        leastMemory[quarter] = std::min(leastMemory[quarter], usedMemory());
    }
    std::vector<size_t> leastMemory;

    std::string story() const {
        std::string text = "on " + ScreenManager::getInstance().currentScreenName() +
                           (isTouchable() ? "" : ", which is locked") + ", after:\n";
        for (const auto& step : _steps)
            text += "  " + step + "\n";
        return text + shownText();
    }

    std::map<std::string, int> _touched;

    /// He meets everything that the game has, and can pay.
    void begin() {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause();
        server->findPlayer(game::managers::UserManager::getInstance().userId())->contentLock.clear();
        Core::reinit();
        pause();
        ASSERT_TRUE(runToHome()) << shownText();
        for (const char* chest : {"501", "502", "504", "505"})
            server->orders().at("chest").second(chest);
    }
    /// Through whatever he is in the middle of: a duel is given up, a chest is emptied, a result is looked at.
    bool finishAll() {
        using Action = proto::combat::adminCombatAction::request::ActionType;
        for (int tries = 0; tries < 10; ++tries) {
            if (goHome())
                return true;
            if (Core::exists() && Combat::isInGame())
                game::combat::CheaterManager::getInstance().requestAdminCombatAction(Action::LOSE);
            else
                touch(860, 540); // A result: he has seen it.
        }
        return false;
    }
    void comeToRest() {
        everythingIsWellAgain();
        startAgainIfAsked();
        finishAll();
        run(40); // What was lost on the way is asked for again.
        ASSERT_TRUE(finishAll()) << story() << "\nfaults: " << faults;
        run(10); // What he has taken on his way home is still to be answered.
    }

private:
    static constexpr int LONGEST_WAIT = 20'000;

    void collect(const display::Container& container, std::vector<Button>& found) const {
        for (const auto& child : container.children()) {
            if (!child->hasVisibleArea())
                continue;
            if (const auto* button = dynamic_cast<const ButtonComponent*>(child.get())) {
                const auto area = button->bounds(&display->stage());
                const Point middle{area.x + area.width / 2, area.y + area.height / 2};
                if (button->enabled() && display->stage().hitTest(middle, true) == button)
                    found.push_back(
                        {ScreenManager::getInstance().currentScreenName() + ": " + std::string(button->className()) +
                                " " + std::to_string(int(middle.x) / 50) + "/" + std::to_string(int(middle.y) / 50),
                            middle});
            } else if (const auto* inner = dynamic_cast<const display::Container*>(child.get())) {
                collect(*inner, found);
            }
        }
    }
    const Button& leastKnown(const std::vector<Button>& reachable) {
        const auto* best = &reachable[size_t(below(int(reachable.size())))];
        for (int i = 0; i < 3; ++i) {
            const auto& other = reachable[size_t(below(int(reachable.size())))];
            if (_touched[other.name] < _touched[best->name])
                best = &other;
        }
        return *best;
    }
    /// What the world does while somebody plays.
    void letSomethingHappen() {
        static const std::vector<std::pair<const char*, const char*>> ORDERS{{"announce", "7"}, {"announce", "44"},
            {"announce", "46"}, {"announce", "47"}, {"announce", "50"}, {"announce", "52"}, {"announce", "53"},
            {"announce", "54"}, {"announce", "55"}, {"announce", "60"}, {"announce", "49"}, {"announce", "63"},
            {"chest", "501"}, {"chest", "504"}, {"chest", "505"}, {"offer", "41"}, {"offer", "42"}, {"offer", "45"},
            {"offer", "46"}, {"news", "1"}, {"quests", "done"}, {"quests", "new"}, {"race", "end"}, {"spins", "3"},
            {"leagues", "cut"}, {"rating", "1600"}, {"tournament", "end"}};
        const auto& [name, value] = ORDERS[size_t(below(int(ORDERS.size())))];
        remember(std::string(name) + "=" + value);
        if (server)
            server->orders().at(name).second(value);
    }
    void remember(const std::string& step) {
        _steps.push_back(ScreenManager::getInstance().currentScreenName() + " | " + step);
        if (_steps.size() > 25)
            _steps.pop_front();
    }
    /// Not in the lowest rows: there is the bug report, whose window stands above the stage that he knows.
    Point somewhere() { return {double(below(1720)), double(below(1020))}; }
    std::deque<std::string> _steps;
    int64_t _begin = loop.now();
    int64_t _lastFreeTime = 0;
};

TEST_F(RobotTest, findsNothingThatBreaks) {
    ASSERT_NO_FATAL_FAILURE(begin());
    isStuck();
    const int64_t end = loop.now() + int64_t(wished("ROBOT_MINUTES", 2)) * 60'000;
    while (loop.now() < end) {
        doSomething();
        watchMemory();
        ASSERT_EQ(errors.texts, "") << story();
        if (isStuck()) {
            takePicture("robot");
            FAIL() << "Nothing can be done " << story();
        }
    }
    if (leastMemory.size() >= 4) { // Before, much comes that stays: sounds, and what each screen shares.
        const auto middle = leastMemory.begin() + std::ptrdiff_t(leastMemory.size() / 2);
        const size_t before = *std::min_element(leastMemory.begin(), middle);
        const size_t after = *std::min_element(middle, leastMemory.end());
        std::cout << "memory: " << before / 1'000'000 << " MB, later " << after / 1'000'000 << " MB\n";
        EXPECT_LT(double(after), double(before) * 1.5);
    }
    if (std::getenv("ROBOT_MINUTES"))
        for (const auto& [name, count] : _touched)
            std::cout << count << " x " << name << "\n";
}

/// On a bad line, while everything may go wrong: whenever he comes to rest, he has what the server says he has.
TEST_F(RobotTest, losesNothingWhateverGoesWrong) {
    provoke();
    openStore();
    ASSERT_NO_FATAL_FAILURE(begin());
    setLine("tram", unsigned(wished("ROBOT_SEED", 1)));
    int stops = 0;
    const int64_t end = loop.now() + int64_t(wished("ROBOT_MINUTES", 2)) * 60'000;
    while (loop.now() < end && !HasFailure()) {
        for (const int64_t stop = loop.now() + 100'000; loop.now() < stop;) {
            doSomething();
            if (below(15) == 0)
                sufferSomething();
        }
        ASSERT_NO_FATAL_FAILURE(comeToRest());
        expectBothSidesToAgree();
        ++stops;
        EXPECT_FALSE(HasFailure()) << "at stop " << stops << " " << story() << "\nfaults: " << faults;
        faults.clear();
        if (std::getenv("ROBOT_MINUTES"))
            std::cout << "stop " << stops << ", " << (end - loop.now()) / 60'000 << " minutes left" << std::endl;
    }
}

} // namespace tests
