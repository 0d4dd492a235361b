// A list of 500 rows in a window that shows a dozen: what a frame costs while the player scrolls, and when a row
// changes.

#include "toolkit/component/SmartImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

#include <benchmark/benchmark.h>

using namespace toolkit;

namespace {

class List {
public:
    List() {
        view->setSize(800, 1000);
        column->setIgnoreInvisible(false);
        view->addContentObject(column);
        for (int i = 0; i < 500; ++i) {
            const auto row = column->add<HorizontalGroup>();
            row->setGap(5);
            for (int part = 0; part < 3; ++part) {
                const auto box = row->add<SimpleGroup>();
                images.push_back(box->add<SmartImage>(_picture));
                box->add<SmartImage>(_picture)->center();
            }
        }
        view->prerenderTree();
    }

    std::shared_ptr<VerticalScrollableGroup> view = platform::create<VerticalScrollableGroup>();
    std::shared_ptr<VerticalGroup> column = platform::create<VerticalGroup>();
    std::vector<std::shared_ptr<SmartImage>> images;

private:
    TexturePtr _picture = Texture::fromColor(80, 80, 0xFFFFFFFF);
};

void scroll(benchmark::State& state) {
    List list;
    double offset = 0;
    for (auto _ : state) {
        offset = offset < -30'000 ? 0 : offset - 17;
        list.view->setScrollOffset(offset);
        list.view->prerenderTree();
    }
}
BENCHMARK(scroll)->Unit(benchmark::kMicrosecond);

void changeOneRow(benchmark::State& state) {
    List list;
    double height = 80;
    for (auto _ : state) {
        list.images[5]->setHeight(height = 180 - height);
        list.view->prerenderTree();
    }
}
BENCHMARK(changeOneRow)->Unit(benchmark::kMicrosecond);

} // namespace
