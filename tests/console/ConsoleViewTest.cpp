#include "console/ConsoleView.h"

#include "corelib/StringUtil.h"
#include "tests/display/DisplayFixture.h"

#include <gmock/gmock.h>

using corelib::Logger;
using corelib::StringUtil;

namespace {

class OpenView : public console::ConsoleView {
public:
    std::vector<std::string> shown() const {
        auto lines = StringUtil::split(messages->text(), '\n');
        lines.pop_back();
        return lines;
    }
    int firstLine() const { return messages->firstLine(); }
    int lastFirstLine() const { return messages->lastFirstLine(); }
    void expectEvenColumns() const {
        EXPECT_EQ(statuses->lineCount(), messages->lineCount());
        EXPECT_EQ(times->lineCount(), messages->lineCount());
        EXPECT_EQ(statuses->firstLine(), messages->firstLine());
        EXPECT_EQ(times->firstLine(), messages->firstLine());
    }
};

class ConsoleViewTest : public display::DisplayFixture {
protected:
    ConsoleViewTest() : DisplayFixture(600, 300) {
        display->start();
        view = display->overlay().add<OpenView>();
        view->adjustSize(600, 300);
        frames(1);
    }

    std::shared_ptr<OpenView> view;
};

} // namespace

TEST_F(ConsoleViewTest, beginsWithTheLatestAndFollowsTheLog) {
    for (int i = 1; i <= 250; ++i)
        Logger::logInfo("A", i);
    view->start();
    EXPECT_EQ(view->shown().size(), 100u);
    EXPECT_EQ(view->shown().front(), "[A] 151");

    Logger::logWarning("B", std::string(500, 'w') + "\nsecond");
    Logger::logError("B", "");
    Logger::logDebug("B", "unseen");
    frames(1);
    view->expectEvenColumns();
    EXPECT_EQ(view->shown().back(), "[B] ");
    EXPECT_EQ(view->firstLine(), view->lastFirstLine());

    for (int i = 0; i < 2000; ++i)
        Logger::logInfo("A", i);
    frames(1);
    EXPECT_LT(view->shown().size(), 1000u);
    EXPECT_EQ(view->shown().back(), "[A] 1999");
    view->stop();
    Logger::logInfo("A", "later");
    EXPECT_TRUE(view->shown().empty());
}

TEST_F(ConsoleViewTest, showsWhatPassesAllFilters) {
    Logger::logInfo("Shop", "open");
    Logger::logWarning("Shop", "no price");
    Logger::logError("ShopScreen", "no Price");
    Logger::logWarning("Map", "no price");
    view->start();
    view->filterByStatus({"1", "2"});
    view->filterByTag({"^shop", "p"});
    view->filterBody({"PRICE"});
    EXPECT_THAT(view->shown(), testing::ElementsAre("[Shop] no price", "[ShopScreen] no Price"));
    EXPECT_ANY_THROW(view->filterByTag({"("}));
    view->filterByTag({"screen"});
    EXPECT_THAT(view->shown(), testing::ElementsAre("[ShopScreen] no Price"));
    view->clearFilters();
    EXPECT_GE(view->shown().size(), 4u);
    view->filterByStatus({});
    EXPECT_TRUE(view->shown().empty());
}

TEST_F(ConsoleViewTest, staysWhereOneReadsUntilTheNewestIsBack) {
    for (int i = 0; i < 100; ++i)
        Logger::logInfo("A", i);
    view->start();
    frames(1);
    const int newest = view->firstLine();
    press(300, 100);
    drag(300, 100 + 45); // Three lines down.
    release(300, 100 + 45);
    EXPECT_EQ(view->firstLine(), newest - 3);
    Logger::logInfo("A", "new");
    frames(1);
    EXPECT_EQ(view->firstLine(), newest - 3);
    view->expectEvenColumns();

    view->handleWheel(-4);
    Logger::logInfo("A", "newer");
    frames(1);
    EXPECT_EQ(view->firstLine(), newest + 2);

    view->handleWheel(1000);
    EXPECT_EQ(view->firstLine(), 1);
    tap(590, 300 - 22 - 10); // The round button.
    frames(1);
    EXPECT_EQ(view->firstLine(), newest + 2);
}

TEST_F(ConsoleViewTest, followsTheWheelOfADeskOnly) {
    for (int i = 0; i < 100; ++i)
        Logger::logInfo("A", i);
    const auto turnWheel = [&] {
        frames(1);
        platform::PointerEvent event(platform::PointerEvent::WHEEL, 300, 100, 2);
        window->dispatchEvent(event);
        return view->lastFirstLine() - view->firstLine();
    };
    view->start();
    EXPECT_EQ(turnWheel(), 0) << "phones never start the controller";
    corelib::MouseWheelController::init(window);
    EXPECT_EQ(turnWheel(), 0) << "who came before is not kept";
    view->stop();
    view->start();
    EXPECT_EQ(turnWheel(), 2);
}
