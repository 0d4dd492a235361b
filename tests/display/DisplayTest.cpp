#include "display/Gpu.h"
#include "display/Image.h"
#include "display/Painter.h"
#include "display/TextInputField.h"
#include "platform/Application.h"
#include "tests/display/DisplayFixture.h"

using namespace display;
using platform::create;

namespace {

using DisplayTest = DisplayFixture;

// Grows by a pixel whenever it is prepared, until it fills its place.
class Growing : public Container {
public:
    int runs = 0;
    void prerender() override {
        ++runs;
        setScaleX(std::min(3.0, scaleX() + 1));
    }

protected:
    Growing() = default;
    void initInstance() override { add<Quad>(10, 10, 0xFF0000); }
};

class Counted : public Quad {
public:
    int drawings = 0;
    void render(Painter& painter) override { ++drawings, Quad::render(painter); }

protected:
    Counted() : Quad(10, 10) {}
};

/// Of one colour, which is seen in the corner.
platform::Bitmap plain(uint8_t red) {
    platform::Bitmap bitmap(50, 50);
    for (size_t i = 0; i < bitmap.pixels.size(); ++i)
        bitmap.pixels[i] = i % 4 == 0 ? red : i % 4 == 3 ? 255 : 0;
    return bitmap;
}
int seen() {
    return Gpu::readPixels(200, 100).at(5, 5)[0];
}

} // namespace

TEST_F(DisplayTest, timeRunsInEvenStepsAndOnlyWhileStarted) {
    double seconds = 0;
    int steps = 0;
    const auto quad = create<Quad>(10, 10);
    quad->addEventListener(
        DisplayObject::ENTER_FRAME, [&](platform::Event& event) { ++steps, seconds += *event.data<double>(); });
    const double start = FrameClock::application().time();
    frames(10);
    EXPECT_EQ(FrameClock::application().time(), start);

    display->start();
    frames(30);
    EXPECT_EQ(steps, 0) << "it is not on the stage";
    display->stage().addChild(quad);
    frames(60);
    EXPECT_NEAR(steps, 60, 1);
    EXPECT_NEAR(seconds, steps / 60.0, 1e-9) << "though the clock counts whole milliseconds";

    display->stop(true);
    const double stopped = FrameClock::application().time();
    loop.advance(60'000);
    EXPECT_EQ(FrameClock::application().time(), stopped);
    display->start();
    frames(1);
    EXPECT_LT(FrameClock::application().time(), stopped + 0.05) << "the first step after a long pause is short";
}

TEST_F(DisplayTest, drawsOnlyWhatHasChangedAndSettlesSizesFirst) {
    const auto growing = display->createRoot<Growing>();
    const auto counted = display->stage().add<Counted>();
    counted->setX(100);
    display->start();
    frames(10);
    EXPECT_EQ(growing->scaleX(), 3);
    EXPECT_EQ(pixel(29, 5), 0xFF0000u);
    frames(3);
    const int runs = growing->runs;
    const int drawings = counted->drawings;
    frames(60);
    EXPECT_EQ(growing->runs, runs) << "nothing changes: nothing to do";
    EXPECT_EQ(counted->drawings, drawings);
    growing->setY(50);
    frames(5);
    EXPECT_EQ(counted->drawings, drawings + 1);

    display->stop(true);
    growing->setY(60);
    frames(5);
    EXPECT_EQ(counted->drawings, drawings + 1) << "drawing is suspended";
    display->start();
    frames(5);
    EXPECT_EQ(counted->drawings, drawings + 2) << "what changed meanwhile shows at once";
}

TEST_F(DisplayTest, scalesAndShiftsTheStageWithItsTouches) {
    std::string heard;
    display->setStageSize(400, 200);
    EXPECT_EQ(display->contentScale(), 0.5);
    const auto quad = display->createRoot<Quad>(20, 20, 0xFF00);
    quad->setPosition(100, 100);
    quad->addEventListener(TouchEvent::TOUCH, [&](platform::Event& event) {
        const Point at = static_cast<TouchEvent&>(event).touch().positionIn(*quad);
        heard += std::to_string(int(at.x)) + "," + std::to_string(int(at.y)) + " ";
    });
    display->start();
    frames(1);
    EXPECT_EQ(pixel(51, 51), 0xFF00u);

    tap(52, 53);
    EXPECT_EQ(heard, "4,6 4,6 ");
    display->setViewPort({0, -30, 200, 100}); // The soft keyboard is up.
    EXPECT_EQ(pixel(51, 21), 0xFF00u);
    tap(52, 23);
    EXPECT_EQ(heard, "4,6 4,6 4,6 4,6 ");
    display->stop();
    tap(52, 23);
    EXPECT_EQ(heard, "4,6 4,6 4,6 4,6 ");
}

TEST_F(DisplayTest, theOverlayGoesOnWhileTheGameStands) {
    const auto below = display->createRoot<Quad>(200, 100, 0xFF);
    const auto above = display->overlay().add<Quad>(20, 20, 0xFF0000);
    int taps = 0;
    above->addEventListener(TouchEvent::TOUCH, [&] { ++taps; });
    below->addEventListener(TouchEvent::TOUCH, [&] { ++taps; });
    display->stop(true);
    press(5, 5);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(pixel(5, 5), 0xFF0000u);
    display->start();
    press(5, 5);
    EXPECT_EQ(taps, 3) << "a tap on the overlay reaches the stage below it too";
}

TEST_F(DisplayTest, comesBackAfterALostContext) {
    int contexts = 0;
    display->addEventListener(Display::CONTEXT_CREATED, [&] { ++contexts; });
    EXPECT_FALSE(display->isContextValid()) << "announced with the first frame";
    frames(1);
    EXPECT_EQ(contexts, 1);
    display->createRoot<Image>(Texture::fromColor(50, 50, 0xFF00FFFF));
    frames(2);
    EXPECT_EQ(pixel(5, 5), 0xFFFFu);

    display->loseContext();
    EXPECT_FALSE(display->isContextValid());
    frames(2);
    EXPECT_EQ(contexts, 2);
    EXPECT_TRUE(display->isContextValid());
    EXPECT_EQ(pixel(5, 5), 0xFFFFu);
    EXPECT_EQ(pixel(55, 5), 0u);
}

TEST_F(DisplayTest, anUncoveredWindowIsDrawnWhole) {
    display->createRoot<Quad>(200, 100, 0xFF0000);
    frames(5);
    FormerPicture other;
    other.keep(platform::Bitmap(200, 100));
    Painter painter;
    other.draw(painter, 200, 100);
    ASSERT_EQ(Gpu::readPixels(200, 100).at(5, 5)[0], 0);
    window->dispatchEventWith(platform::Window::EXPOSED);
    frames(1);
    EXPECT_EQ(Gpu::readPixels(200, 100).at(5, 5)[0], 255);
}

TEST_F(DisplayTest, givesTheGpusMemoryBackInTheBackground) {
    display->createRoot<Image>(Texture::fromColor(50, 50, 0xFF00FFFF));
    frames(2);
    const auto stayAway = [this](int seconds) {
        platform::Application::getInstance().setActive(false);
        frames(seconds * 60);
    };
    stayAway(9);
    EXPECT_TRUE(display->isContextValid()) << "a glance at something else costs nothing";
    platform::Application::getInstance().setActive(true);
    stayAway(9);
    EXPECT_TRUE(display->isContextValid());
    frames(2 * 60);
    EXPECT_FALSE(display->isContextValid());
    frames(60);
    EXPECT_FALSE(display->isContextValid()) << "nothing is made before somebody looks";
    platform::Application::getInstance().setActive(true);
    frames(2);
    EXPECT_EQ(pixel(5, 5), 0xFFFFu);
}

TEST_F(DisplayTest, whoLeavesAgainWhileAllComesBackHoldsNoPixels) {
    const auto texture = Texture::empty(20, 20, {.keepsPixels = false});
    auto& storage = *texture->storage();
    int asked = 0;
    storage.setRestoreHandler({[&] { ++asked; }});
    display->createRoot<Image>(texture);
    storage.setContent(platform::Bitmap(20, 20));
    frames(2);
    ASSERT_TRUE(texture->isReady());
    for (const int times : {1, 2}) {
        display->loseContext();
        frames(1);
        EXPECT_EQ(asked, times);
        storage.setContent(platform::Bitmap(20, 20)); // On its way to the GPU.
    }
    frames(1);
    EXPECT_TRUE(texture->isReady());
}

/// A texture keeps no pixels: after half a minute away they have to be fetched, and the line may be slow or dead.
TEST_F(DisplayTest, whoReturnsSeesWhatHeLeftUntilAllIsThere) {
    const auto texture = Texture::fromBitmap(plain(200), {.keepsPixels = false});
    const auto image = display->createRoot<Image>(texture);
    int asked = 0, heard = 0;
    texture->storage()->setRestoreHandler([&] { ++asked; });
    image->addEventListener(TouchEvent::TOUCH, [&] { ++heard; });
    display->stage().addEventListener(platform::KeyEvent::DOWN, [&] { ++heard; });
    const auto field = display->overlay().add<TextInputField>(50, 20);
    field->setY(50);
    display->start();
    frames(2);

    for (const bool isLineDead : {false, true}) {
        display->setFocus(field);
        platform::Application::getInstance().setActive(false);
        frames(30 * 60);
        platform::Application::getInstance().setActive(true);
        const double time = FrameClock::game().time();
        frames(50);
        tap(5, 5);
        key(platform::Key::BACK);
        platform::TextInputEvent letter("x");
        window->dispatchEvent(letter);
        EXPECT_EQ(heard, 0) << "nobody means what he does not see";
        EXPECT_EQ(field->text(), "");
        EXPECT_NEAR(seen(), isLineDead ? 100 : 200, 3) << "not the black of a texture that is on its way";
        display->loseContext();
        frames(10);
        EXPECT_NEAR(seen(), isLineDead ? 100 : 200, 3) << "nor when the context is lost once more";
        EXPECT_EQ(FrameClock::game().time(), time);

        if (isLineDead)
            frames(60);
        else
            texture->storage()->setPixels(plain(100));
        frames(2);
        EXPECT_EQ(seen(), isLineDead ? 0 : 100);
        EXPECT_GT(FrameClock::game().time(), time);
        EXPECT_LT(FrameClock::game().time(), time + 0.1) << "nothing jumps";
        tap(5, 5);
        EXPECT_GT(std::exchange(heard, 0), 0);
    }
    EXPECT_EQ(asked, 4) << "with each new context";
}

TEST_F(DisplayTest, whoReturnsToABusyMachineSeesNothingHalfDone) {
    const auto root = display->createRoot<Container>();
    std::vector<std::shared_ptr<Texture>> textures;
    for (int i = 0; i < 4; ++i) {
        textures.push_back(Texture::fromBitmap(plain(200), {.keepsPixels = false}));
        root->add<Image>(textures.back())->setX(i * 50);
    }
    display->start();
    frames(2);
    platform::Application::getInstance().setActive(false);
    frames(30 * 60);
    platform::Application::getInstance().setActive(true);
    for (const auto& texture : textures) {
        clock->advance(3000); // In a single frame.
        frames(90);
        EXPECT_NEAR(seen(), 200, 3) << "the first one is there, others are still black";
        texture->storage()->setPixels(plain(100));
    }
    frames(2);
    EXPECT_EQ(seen(), 100);
}
