#include "game/core/Core.h"
#include "game/navigation/PopupWindowManager.h"
#include "game/ui/background/DecorativeBg.h"
#include "game/ui/buttons/BlueGemButton.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "game/ui/windows/BasePopupWindow.h"
#include "game/ui/windows/NoticeWindows.h"
#include "game/ui/windows/TextPopup.h"
#include "tests/game/main/ClientTest.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/popup/PopupOrganizer.h"

using namespace game::ui;
using platform::create;
using toolkit::PopupOrganizer;

/// The bases of windows, over the home screen.
class WindowsTest : public tests::ClientTest {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause();
    }
};

TEST_F(WindowsTest, aShortMessageGoesByItselfOrForTheNext) {
    pause(); // Seconds are counted here.
    create<TextPopup>("The first")->open();
    pause();
    EXPECT_TRUE(isShown("The first"));
    create<TextPopup>("The second")->open();
    pause();
    EXPECT_FALSE(isShown("The first"));
    press(platform::Key::BACK);
    tap(100, 600);
    run(1.5);
    EXPECT_TRUE(isShown("The second")) << "nothing but time closes it";
    pause();
    EXPECT_FALSE(isShown("The second"));
    display->loseContext();
    create<TextPopup>("The third")->open();
    EXPECT_TRUE(runToText("The third", 2)) << "it waits for the next context";
    run(0.5);
    takePicture("text_popup"); // As other screens show it takes time, which a message has not.
}

TEST_F(WindowsTest, whatWaitsForItsTurnDoesNotOpenWhileASessionEnds) {
    using game::navigation::PopupWindowManager, game::navigation::PopupWindowTypes, game::navigation::Turn;
    const auto show = [](const char* title) {
        return PopupWindowManager::Show([title](const Turn& turn) {
            const auto notice = create<InfoWindow>();
            notice->setTitle(title);
            notice->closeHandler = [turn] { turn.complete(); };
            notice->open();
        });
    };
    auto& queue = PopupWindowManager::getInstance();
    queue.addPopupToQueue(PopupWindowTypes::TYPE_PERSONAL_OPTION, show("The first"));
    queue.addPopupToQueue(PopupWindowTypes::TYPE_RATE_GAME, show("The second"));
    ASSERT_TRUE(runToText("The first"));
    game::core::Core::reinit();
    run(1);
    ASSERT_TRUE(runToHome());
    pause();
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects()) << shownText();
}

TEST_F(WindowsTest, aPanelOverTheWholeStageClosesByTapsBesideIt) {
    const auto panel = create<BasePopupWindow>();
    const auto column = create<toolkit::VerticalGroup>(40, toolkit::HorizontalAlign::CENTER);
    column->place(toolkit::Anchor::CENTER, {80, 80, 80, 80});
    panel->addWindowContentObject(column);
    const auto plate = column->add<DecorativeBg>("round_bg.big", "indicator", "lock.blue.s");
    plate->setSize(400, 120);
    const auto gem = column->add<BlueGemButton>();
    gem->setText("Gem");
    column->add<SmallGreenTextButton>()->setTextKey("button.back");
    const auto priced = column->add<GreenPriceButton>();
    priced->setTextKey("change_nick.button");
    priced->showResourcePrice(game::core::ResourcesData(std::vector{250, 3}));
    panel->open();
    pause();
    takePicture("panel");
    EXPECT_FALSE(plate->hitTest({200, -5})) << "ornaments are not touched";
    EXPECT_TRUE(plate->hitTest({200, 5}));
    tap("Gem");
    run(0.5);
    EXPECT_TRUE(PopupOrganizer::hasOpenObjects());
    tap(100, 600);
    run(0.5);
    EXPECT_FALSE(PopupOrganizer::hasOpenObjects());
}
