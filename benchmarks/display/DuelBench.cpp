// What a frame costs where the processor fills the pixels: software GL at 1720 x 1080. The time is that of all
// processors together, of which the driver uses as many as there are.

#include "display/Container.h"
#include "display/Display.h"
#include "display/Image.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <random>

using namespace display;
using platform::create;

namespace {

constexpr int WIDTH = 1720;
constexpr int HEIGHT = 1080;

double seconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

std::vector<TexturePtr> paintings;

TexturePtr painting(int width, int height, uint8_t alpha) {
    platform::Bitmap bitmap(width, height);
    std::minstd_rand random;
    for (size_t i = 0; i < bitmap.pixels.size(); ++i)
        bitmap.pixels[i] = i % 4 == 3 ? alpha : uint8_t(random() >> 8);
    return paintings.emplace_back(Texture::fromBitmap(std::move(bitmap), {.hasMipMaps = true}));
}

class Duel {
public:
    Duel() {
        setenv("GALLIUM_NOOP", "0", true);
        window = create<platform::Window>("bench", WIDTH, HEIGHT);
        display = create<Display>(window);
        display->start();
        display->stage().add<Image>(painting(WIDTH, HEIGHT, 255));
    }
    ~Duel() {
        paintings.clear();
        display->dispose();
        window->dispose();
    }

    void begin() {
        display->stage().add<Image>(painting(WIDTH, HEIGHT, 100)); // Mist before the background.
        const auto field = display->stage().add<Container>();
        field->setPosition(500, 200);
        addMany(*field, painting(1024, 1024, 200), 36, 110, [](int i) { return Point{i % 6 * 120.0, i / 6 * 120.0}; });
        for (const double x : {150, 1250}) {
            const auto figure = display->stage().add<Container>();
            figure->setPosition(x, 250);
            addMany(
                *figure, painting(1024, 1024, 200), 20, 150,
                [](int i) {
                    return Point{60 + i % 4 * 80.0, 60 + i / 4 * 130.0};
                },
                true);
        }
        const auto sparks = display->stage().add<Container>();
        sparks->setBlendMode(BlendMode::ADD);
        addMany(
            *sparks, painting(512, 512, 120), 800, 32,
            [](int i) {
                return Point{double(i * 37 % WIDTH), double(i * 91 % HEIGHT)};
            },
            true);
    }

    /// All that lives moves a little.
    void step() {
        angle += 0.01;
        for (const auto& image : living)
            image->setRotation(angle);
    }

    void frame() {
        loop.turn();
        window->dispatchEventWith(platform::Window::FRAME);
        glFinish();
    }

    platform::Loop loop;
    std::shared_ptr<platform::Window> window;
    std::shared_ptr<Display> display;
    std::vector<std::shared_ptr<Image>> living;
    double angle = 0;

private:
    template <class Place>
    void addMany(
        Container& parent, const TexturePtr& atlas, int count, int size, const Place& place, bool isAlive = false) {
        const int columns = int(atlas->width()) / size;
        for (int i = 0; i < count; ++i) {
            const Texture::Region region{
                {double(i % columns * size), double(i / columns % columns * size), double(size), double(size)}, {},
                false};
            const auto image = parent.add<Image>(std::make_shared<Texture>(atlas, region));
            image->setPivotX(size / 2.0);
            image->setPivotY(size / 2.0);
            image->setPosition(place(i).x, place(i).y);
            if (isAlive)
                living.push_back(image);
        }
    }
};

void filling(benchmark::State& state) {
    Duel duel;
    if (state.range(0) > 0)
        duel.begin();
    if (state.range(0) > 1)
        duel.living.resize(1);
    while (!std::all_of(paintings.begin(), paintings.end(), [](const auto& painting) { return painting->isReady(); }))
        duel.frame();
    double leastWork = INFINITY, leastTime = INFINITY;
    for (auto _ : state) {
        duel.step();
        if (duel.living.empty())
            duel.display->window().dispatchEventWith(platform::Window::EXPOSED);
        const double work = seconds(CLOCK_PROCESS_CPUTIME_ID), time = seconds(CLOCK_MONOTONIC);
        duel.frame();
        leastWork = std::min(leastWork, seconds(CLOCK_PROCESS_CPUTIME_ID) - work);
        leastTime = std::min(leastTime, seconds(CLOCK_MONOTONIC) - time);
        state.SetIterationTime(seconds(CLOCK_MONOTONIC) - time);
    }
    state.counters["least ms"] = leastTime * 1000;
    state.counters["least ms of all processors"] = leastWork * 1000;
}
BENCHMARK(filling)
    ->Name("filling pixels: a background, a duel, one thing moving in it")
    ->DenseRange(0, 2)
    ->UseManualTime()
    ->MinTime(2)
    ->Unit(benchmark::kMillisecond);

} // namespace
