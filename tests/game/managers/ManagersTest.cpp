#include "game/core/GameManagersController.h"
#include "game/managers/TriggersManager.h"
#include "game/navigation/PopupWindowManager.h"
#include "proto/common.pb.h"

#include <gtest/gtest.h>

using game::core::GameManagersController;

namespace {

using Log = std::vector<std::string>;

class SlowManager : public game::GameManager {
public:
    void finish() { completeInit(); }
    void tell(std::string_view type) { raise(type); }
    void activate() override { _log.push_back("activate " + _name); }

protected:
    SlowManager(std::string name, Log& log) : _name(std::move(name)), _log(log) {}
    void handleInit() override { _log.push_back("init " + _name); }
    void handleDeinit() override { _log.push_back("deinit " + _name); }

private:
    std::string _name;
    Log& _log;
};

class Controller : public GameManagersController {
protected:
    Controller() = default;
};

TEST(GameManagersTest, StartOneAfterAnotherAndHoldTheirNewsUntilTheyAreComplete) {
    Log log;
    const auto first = platform::create<SlowManager>("first", log);
    const auto second = platform::create<SlowManager>("second", log);
    const std::vector<game::GameManager*> managers{first.get(), second.get()};
    const auto controller = platform::create<Controller>();
    first->addEventListener("news", {first.get(), [&] { log.emplace_back("news"); }});
    const platform::Callback<void()> complete{controller.get(), [&] { log.emplace_back("all"); }};

    controller->init(managers, complete);
    first->tell("news");
    EXPECT_EQ(log, (Log{"init first"}));
    first->finish();
    first->finish(); // Another answer of the server.
    EXPECT_EQ(log, (Log{"init first", "init second", "news"}));

    // A session that ends in the middle of the start leaves nothing behind.
    log.clear();
    controller->deinit();
    second->finish();
    second->tell("news");
    EXPECT_EQ(log, (Log{"deinit first", "deinit second"}));
    EXPECT_FALSE(controller->allManagersInited());

    log.clear();
    controller->init(managers, complete);
    first->finish();
    second->finish();
    EXPECT_EQ(log, (Log{"init first", "init second", "activate first", "activate second", "all"}));
    controller->init(managers, complete);
    EXPECT_EQ(log.size(), 6u) << "all are up: it calls at once";
}

TEST(GameManagersTest, WindowsThatWaitEndWithAStartThatNeverCameToThem) {
    using game::navigation::PopupWindowManager;
    using game::navigation::PopupWindowTypes;
    Log log;
    auto& popups = PopupWindowManager::getInstance();
    const auto first = platform::create<SlowManager>("first", log);
    const auto controller = platform::create<Controller>();
    controller->init({first.get(), &popups}, {});
    popups.addPopupToQueue(PopupWindowTypes::TYPE_EVENT, {first.get(), [&] { log.emplace_back("shown"); }});
    controller->deinit();
    popups.forceShowPopup(PopupWindowTypes::TYPE_EVENT); // In the next session, perhaps of another player.
    EXPECT_EQ(log, (Log{"init first", "deinit first"}));
}

TEST(TriggersManagerTest, RestrictionsHoldBetweenTheirBounds) {
    constexpr int TRIGGER = 7;
    const auto triggers = platform::create<game::managers::TriggersManager>();
    const struct {
        std::optional<int> lower, upper;
        int value;
        bool holds;
    } cases[] = {
        {5, {}, 5, true},
        {5, {}, 4, false},
        {{}, 0, 0, true},
        {{}, 0, 1, false},
        {5, 5, 5, true},
        {5, 5, 6, false},
        {{}, {}, -9, true},
    };
    for (const auto& [lower, upper, value, holds] : cases) {
        proto::common::Restriction restriction;
        restriction.set_trigger_id(TRIGGER);
        if (lower)
            restriction.set_lower_bound(*lower);
        if (upper)
            restriction.set_upper_bound(*upper);
        triggers->setTriggerValue(TRIGGER, value);
        EXPECT_EQ(triggers->checkRestriction(restriction), holds) << restriction.ShortDebugString() << " " << value;
    }
}

} // namespace
