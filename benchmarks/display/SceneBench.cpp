// What a sprite costs each frame, through the whole tree, in multiples of a program that does nothing else.

#include "benchmarks/display/BenchStage.h"
#include "benchmarks/display/Floor.h"
#include "display/Image.h"

using namespace display;

namespace {

class Scene : public BenchStage {
public:
    explicit Scene(bool isDrawn = false) : BenchStage(isDrawn) {
        platform::Bitmap pixels(64, 64);
        std::fill(pixels.pixels.begin(), pixels.pixels.end(), uint8_t(200));
        const auto sheet = Texture::fromBitmap(std::move(pixels));
        for (int i = 0; i < 16; ++i)
            atlas.push_back(
                std::make_shared<Texture>(sheet, Texture::Region{{i % 4 * 16.0, i / 4 * 16.0, 16, 16}, {}, false}));
        frame();
    }

    std::shared_ptr<Image> addSprite(Container& parent, int number, double size) {
        const auto sprite = parent.add<Image>(atlas[size_t(number % 16)]);
        sprite->setPivotX(8);
        sprite->setPivotY(8);
        sprite->setScale(size / 16);
        sprite->setPosition(number * 37 % WIDTH, number * 91 % HEIGHT);
        return sprite;
    }

    template <class Step>
    void compare(benchmark::State& state, int spriteCount, double spriteSize, const Step& step) {
        Floor floor(spriteCount, spriteSize, WIDTH, HEIGHT);
        const double seconds = BenchStage::compare(state, step, [&] {
            floor.drawFrame();
            window->present();
        });
        state.counters["ns a sprite"] = seconds / spriteCount * 1e9;
    }

    std::vector<TexturePtr> atlas;
};

void movingSprites(benchmark::State& state) {
    constexpr int COUNT = 20'000;
    Scene scene;
    std::vector<std::shared_ptr<Image>> sprites;
    for (int i = 0; i < COUNT; ++i)
        sprites.push_back(scene.addSprite(*scene.root, i, 4));
    scene.compare(state, COUNT, 4, [&] {
        for (size_t i = 0; i < sprites.size(); ++i) {
            const double speed = double(i % 7 + 1) / 50;
            sprites[i]->setX(sprites[i]->x() + speed);
            sprites[i]->setRotation(sprites[i]->rotation() + speed);
        }
    });
}
BENCHMARK(movingSprites)->Name("20000 sprites, all moving")->UseManualTime()->Unit(benchmark::kMillisecond);

/// 2000 sprites on the lowest of five levels.
std::vector<std::shared_ptr<Container>> buildInterface(Scene& scene) {
    std::vector<std::shared_ptr<Container>> containers{scene.root};
    size_t levelBegin = 0;
    for (const int childCount : {5, 4, 4, 5}) {
        const size_t levelEnd = containers.size();
        for (; levelBegin < levelEnd; ++levelBegin)
            for (int i = 0; i < childCount; ++i)
                containers.push_back(containers[levelBegin]->add<Container>());
    }
    int number = 0;
    for (; levelBegin < containers.size(); ++levelBegin)
        for (int i = 0; i < 5; ++i)
            scene.addSprite(*containers[levelBegin], number++, 24);
    return containers;
}

void movingInterface(benchmark::State& state) {
    Scene scene;
    const auto containers = buildInterface(scene);
    double way = 0;
    scene.compare(state, 2000, 24, [&] {
        way = way > 3 ? 0 : way + 0.01;
        for (const auto& container : containers)
            container->setX(way);
    });
}
BENCHMARK(movingInterface)->Name("interface of 2000, parents moving")->UseManualTime()->Unit(benchmark::kMicrosecond);

/// One thing lives on a screen that stands still, as most screens do.
void livelySpot(benchmark::State& state) {
    Scene scene;
    buildInterface(scene);
    const auto spot = scene.addSprite(*scene.root->add<Container>(), 0, 24);
    double way = 0;
    scene.compare(state, 2000, 24, [&] { spot->setX(way = way > 3 ? 0 : way + 0.01); });
}
BENCHMARK(livelySpot)->Name("interface of 2000, one sprite moving")->UseManualTime()->Unit(benchmark::kMicrosecond);

/// A frame in which nothing changes.
void standing(benchmark::State& state) {
    Scene scene;
    if (state.range(0) > 0)
        buildInterface(scene);
    scene.frame();
    scene.frame();
    const size_t before = allocations;
    for (auto _ : state)
        scene.frame();
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}
BENCHMARK(standing)->Name("interface standing, sprites")->Arg(0)->Arg(2000);

/// The longest frame while a large picture arrives that a worker has decoded, with a driver that does all its work.
void largePicture(benchmark::State& state) {
    Scene scene(true);
    platform::Bitmap decoded(2048, 2048);
    std::fill(decoded.pixels.begin(), decoded.pixels.end(), uint8_t(255));
    decoded.isPremultiplied = true;
    for (auto _ : state) {
        auto arrived = decoded;
        double longest = 0;
        std::shared_ptr<Texture> texture;
        while (!texture || !texture->isReady()) {
            const double start = cpuSeconds();
            if (!texture) {
                texture = Texture::fromBitmap(std::move(arrived), {.hasMipMaps = state.range(0) != 0});
                scene.addSprite(*scene.root, 0, 0.1)->setTexture(texture);
            }
            scene.loop.turn();
            scene.frame();
            longest = std::max(longest, cpuSeconds() - start);
        }
        scene.root->removeAllChildren(true);
        state.SetIterationTime(longest);
    }
}
BENCHMARK(largePicture)
    ->Name("longest frame, 2048 x 2048 arriving, mip maps")
    ->Arg(0)
    ->Arg(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
