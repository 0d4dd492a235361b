#include "game/screens/shop/WheelsView.h"
#include "game/ui/GameImage.h"
#include "platform/Random.h"
#include "proto/dictionary/offers.pb.h"
#include "tests/game/ui/ContentFixture.h"

#include <algorithm>

using game::dic;
using game::screens::WheelsView;

class WheelsTest : public tests::ContentFixture {
protected:
    WheelsTest() {
        wheels->addEventListener(WheelsView::COMPLETE, {wheels.get(), [this] { ++completed; }});
        settle();
    }
    /// The symbol that each wheel turns to the player, by its id.
    std::vector<int> shownSymbols() const {
        std::vector<int> symbols;
        for (const auto& wheel : wheels->children())
            for (const auto& child : dynamic_cast<const display::Container&>(*wheel).children()) {
                const auto* image = dynamic_cast<const display::Image*>(child.get());
                for (const auto& item : dic().slotMachineItems())
                    if (image && image->visible() && image->scaleX() == 1 &&
                        image->texture() == game::ui::textureOfLink(item->barrel_icon()))
                        symbols.push_back(item->item_id());
            }
        std::ranges::sort(symbols);
        return symbols;
    }
    void play(std::vector<int> symbols, double frameSeconds) {
        completed = 0;
        wheels->showCombination(std::move(symbols));
        for (double seconds = 0; seconds < 2; seconds += frameSeconds)
            display::FrameClock::game().advance(frameSeconds);
    }

    std::shared_ptr<WheelsView> wheels = root->add<WheelsView>();
    int completed = 0;
};

TEST_F(WheelsTest, theyRestOnWhatWasDrawnAtAnySpeedOfTheScreen) {
    const auto atFirst = shownSymbols();
    ASSERT_EQ(atFirst.size(), 3);
    EXPECT_TRUE(std::ranges::adjacent_find(atFirst) == atFirst.end()) << "nobody has won yet";
    for (const double framesPerSecond : {144.0, 60.0, 17.0, 7.0})
        for (const auto& drawn : {std::vector{1, 2, 3}, std::vector{5, 5, 5}, std::vector{1, 1, 6}}) {
            play(drawn, 1 / framesPerSecond);
            EXPECT_EQ(shownSymbols(), drawn) << framesPerSecond;
            EXPECT_EQ(completed, 1) << framesPerSecond;
        }
}

TEST_F(WheelsTest, whatTheyDontHaveEndsTheSpinAtOnce) {
    const auto before = shownSymbols();
    for (const auto& drawn : {std::vector<int>{}, std::vector{1, 2}, std::vector{1, 2, 99}}) {
        play(drawn, 0.1);
        EXPECT_EQ(completed, 1);
        EXPECT_EQ(shownSymbols(), before);
    }
}
