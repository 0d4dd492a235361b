#include "game/core/Core.h"
#include "game/main/Game.h"
#include "game/screens/main/MainScreen.h"
#include "tests/game/main/ClientTest.h"

using display::Rectangle;

namespace {

const display::Container* find(const display::Container& container, std::string_view className) {
    for (const auto& child : container.children())
        if (const auto* inner = dynamic_cast<const display::Container*>(child.get())) {
            if (inner->className() == className)
                return inner;
            if (const auto* found = find(*inner, className))
                return found;
        }
    return nullptr;
}

struct Screen {
    const char* name;
    int width;
    int height;
};

} // namespace

class ScreenSizesTest : public tests::ClientTest, public testing::WithParamInterface<Screen> {};

TEST_P(ScreenSizesTest, theRegionsOfTheHomeScreenKeepApart) {
    start(GetParam().width, GetParam().height);
    ASSERT_TRUE(runToHome());
    pause();
    takePicture(GetParam().name);
    const auto& stage = display->stage();
    const auto* home = find(stage, "MainScreen");
    ASSERT_TRUE(home);
    std::vector<std::pair<std::string, Rectangle>> regions;
    for (const auto& child : home->children())
        regions.emplace_back(child->className(), child->bounds(&stage));
    for (size_t i = 0; i < regions.size(); ++i) {
        const auto& [name, area] = regions[i];
        EXPECT_TRUE(area.x >= 0 && area.y >= 0 && area.right() <= stage.width() && area.bottom() <= stage.height())
            << name << " is cut";
        for (size_t k = 0; k < i; ++k)
            EXPECT_TRUE(area.intersection(regions[k].second).isEmpty()) << name << " lies on " << regions[k].first;
    }
}

INSTANTIATE_TEST_SUITE_P(, ScreenSizesTest,
    testing::Values(Screen{"home", 1720, 1080}, Screen{"home_phone", 2340, 1080}, Screen{"home_tablet", 1280, 800}),
    [](const auto& screen) { return std::string(screen.param.name); });
