#include "game/ui/buttons/BlueGemButton.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/buttons/SmallGreenPriceButton.h"
#include "tests/game/main/FindViews.h"
#include "tests/game/ui/ContentFixture.h"
#include "toolkit/component/groups/VerticalGroup.h"

using namespace game::ui;

class ButtonsTest : public tests::ContentFixture {};

TEST_F(ButtonsTest, aLongTextStaysWithinItsButton) {
    const char* const LONG = "UZS 1 190 000,00"; // Stores name prices in the player's currency.
    const auto column = root->add<toolkit::VerticalGroup>(30.0);
    column->add<SmallGreenPriceButton>()->showPrice({.storePrice = LONG});
    column->add<SmallGreenTextButton>()->setTextKey(LONG);
    column->add<BlueGemButton>()->setText(LONG);
    settle();
    takePicture("long_texts");
    for (const auto& button : column->children()) {
        const auto* text = tests::findView<GameTextField>(dynamic_cast<const display::Container&>(*button));
        const auto room = button->bounds(column.get()), taken = text->bounds(column.get());
        EXPECT_GT(taken.x, room.x + 5);
        EXPECT_LT(taken.right(), room.right() - 5);
    }
}

TEST_F(ButtonsTest, whatOnlyGetsCheaperUnderTheFingerIsBought) {
    const auto button = root->add<GreenPriceButton>();
    int bought = 0;
    button->addEventListener(GreenPriceButton::TRIGGERED, {button.get(), [&] { ++bought; }});
    const auto tap = [&](int coins, int rubies, int coinsThen, int rubiesThen) {
        const auto show = [&](int ofOne, int ofOther) {
            button->showResourcePrice(game::core::ResourcesData(std::vector{ofOne, ofOther}));
            settle();
        };
        show(coins, rubies);
        press(200, 80);
        show(coinsThen, rubiesThen);
        release(200, 80);
        return std::exchange(bought, 0);
    };
    EXPECT_EQ(tap(0, 9, 0, 9), 1);
    EXPECT_EQ(tap(0, 9, 0, 8), 1) << "a chest that opens with time";
    EXPECT_EQ(tap(0, 2, 50, 0), 0) << "nobody has read of coins";
}
