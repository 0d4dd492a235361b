// A screen of 2,000 views in 6 levels, all as large as their content: how long its sizes take to settle before a frame.

#include "toolkit/component/SmartImage.h"
#include "toolkit/component/groups/Group.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

#include <benchmark/benchmark.h>

#include <array>

using namespace toolkit;

namespace {

class Screen {
public:
    Screen() { fill(*root, 0); }

    std::shared_ptr<VerticalGroup> root = platform::create<VerticalGroup>();
    std::vector<std::shared_ptr<SmartImage>> images;

private:
    void fill(Group& group, size_t level) {
        constexpr std::array CHILDREN{4, 4, 5, 5, 4};
        for (int i = 0; i < CHILDREN[level]; ++i) {
            if (level + 1 == CHILDREN.size()) {
                images.push_back(group.add<SmartImage>(_picture));
                images.back()->margin().setLeft(i);
            } else if (level % 2 == 0) {
                const auto row = group.add<HorizontalGroup>();
                row->setGap(3);
                fill(*row, level + 1);
            } else {
                const auto box = group.add<SimpleGroup>();
                box->setHAlign(HorizontalAlign::CENTER);
                fill(*box, level + 1);
            }
        }
    }

    TexturePtr _picture = Texture::fromColor(40, 30, 0xFFFFFFFF);
};

void settleAfterOneChange(benchmark::State& state) {
    Screen screen;
    auto& changing = *screen.images[screen.images.size() / 2];
    screen.root->prerenderTree();
    double width = 40;
    for (auto _ : state) {
        changing.setWidth(width = 140 - width);
        screen.root->prerenderTree();
    }
}
BENCHMARK(settleAfterOneChange)->Unit(benchmark::kMicrosecond);

void settleAfterAllChanged(benchmark::State& state) {
    Screen screen;
    double width = 40;
    for (auto _ : state) {
        width = 140 - width;
        for (const auto& image : screen.images)
            image->setWidth(width);
        screen.root->prerenderTree();
    }
}
BENCHMARK(settleAfterAllChanged)->Unit(benchmark::kMicrosecond);

void walkUnchanged(benchmark::State& state) {
    Screen screen;
    for (auto _ : state)
        screen.root->prerenderTree();
}
BENCHMARK(walkUnchanged)->Unit(benchmark::kMicrosecond);

void build(benchmark::State& state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(Screen().root);
}
BENCHMARK(build)->Unit(benchmark::kMicrosecond);

} // namespace
