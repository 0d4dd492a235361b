#include "platform/Error.h"
#include "tests/toolkit/DeviceTest.h"
#include "toolkit/buttons/SimpleButton.h"
#include "toolkit/component/CutImage.h"
#include "toolkit/component/FreezableContainer.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"
#include "toolkit/component/progress/HScaleProgressBar.h"
#include "toolkit/component/progress/ImageProgressBar.h"
#include "toolkit/display/SmartSprite.h"
#include "toolkit/text/SmartTextField.h"
#include "toolkit/text/SmartTextInput.h"
#include "toolkit/tooltip/TooltipOrganizer.h"
#include "toolkit/utils/ImageUtils.h"

using namespace toolkit;
using display::Texture;
using platform::create;

namespace {

std::string describe(const Slices& slices) {
    std::string text;
    for (const auto& slice : slices)
        text += (text.empty() ? "" : " ") + std::to_string(int(slice.begin * 10)) + "-" +
                std::to_string(int(slice.end * 10));
    return text;
}

uint32_t pixel(const platform::Bitmap& picture, int x, int y) {
    const size_t at = (size_t(y) * size_t(picture.width) + size_t(x)) * 4;
    return uint32_t(picture.pixels[at]) << 16 | uint32_t(picture.pixels[at + 1]) << 8 |
           uint32_t(picture.pixels[at + 2]);
}

} // namespace

TEST(CutTest, rimsKeepTheirSizeUnlessThereIsNoRoom) {
    const Cut middle(30, -1, 10);
    // In tenths of a pixel: first, middle, last.
    EXPECT_EQ(describe(middle.stretched(60)), "0-100 100-500 500-600");
    EXPECT_EQ(describe(middle.stretched(20)), "0-100 100-100 100-200");
    EXPECT_EQ(describe(middle.stretched(12)), "0-60 60-60 60-120");
    EXPECT_EQ(describe(Cut(41, 15, 1).stretched(20)), "0-75 75-75 75-200");
    // Repeated: first, last, then the pieces between them.
    EXPECT_EQ(describe(middle.repeated(55)), "0-100 450-550 100-187 187-275 275-362 362-450");
    EXPECT_EQ(middle.closestLength(55), 60);
    EXPECT_EQ(middle.closestLength(60), 60);
    EXPECT_EQ(middle.closestLength(12), 20);
}

class WidgetsTest : public tests::DeviceTest {
protected:
    std::shared_ptr<SmartDisplayObjectContainer> screen = create<SmartDisplayObjectContainer>();

    void SetUp() override {
        display->stage().addChild(screen);
        screen->setSize(1720, 1080);
    }
    uint32_t colorAt(double x, double y) { return pixel(display->takePicture(), int(x / 2), int(y / 2)); }
};

TEST_F(WidgetsTest, aTrimmedTextureIsCutWhereTheWholeOneWouldBe) {
    // 40 x 40 with 10 empty pixels at the left; what is there: 10 green, 10 white, 10 green.
    platform::Bitmap bitmap(30, 40);
    for (size_t i = 0; i < 30 * 40; ++i) {
        const bool isRim = i % 30 < 10 || i % 30 >= 20;
        const uint8_t other = isRim ? 0 : 255;
        bitmap.pixels[i * 4] = bitmap.pixels[i * 4 + 2] = other;
        bitmap.pixels[i * 4 + 1] = bitmap.pixels[i * 4 + 3] = 255;
    }
    const auto whole = Texture::fromBitmap(std::move(bitmap));
    const auto trimmed = std::make_shared<Texture>(whole, Texture::Region{{0, 0, 30, 40}, {-10, 0, 40, 40}});
    const auto image = screen->add<ScaleImage>(trimmed, 20, 10, 10, 10);
    image->setSize(400, 100);
    run(0.2);
    EXPECT_EQ(colorAt(4, 50), 0u) << "trimmed";
    EXPECT_EQ(colorAt(14, 50), 0x00FF00u) << "the left rim";
    EXPECT_EQ(colorAt(200, 50), 0xFFFFFFu) << "the middle stretches";
    EXPECT_EQ(colorAt(396, 50), 0x00FF00u) << "the right rim";
}

TEST_F(WidgetsTest, aSlicedPictureHasBothRimsWhateverSizeItsTextureTakes) {
    const auto barOf = [](int width) {
        platform::Bitmap bitmap(width, 10);
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < 10; ++y)
                for (const size_t i : {0, 1, 2, 3})
                    bitmap.at(x, y)[i] = i == 3 || (i == 1) == (x < 10 || x >= width - 10) ? 255 : 0;
        return bitmap;
    };
    const auto late = Texture::ofUnknownSize();
    const auto centered = screen->add<ScaleImage>(late);
    const auto told = screen->add<HScale3Bar>(Texture::fromBitmap(barOf(30)), 10, 10);
    late->storage()->setPixels(barOf(31));
    told->setTexture(Texture::fromBitmap(barOf(60)));
    told->setY(200);
    for (const auto& bar : {std::static_pointer_cast<display::DisplayObject>(centered),
             std::static_pointer_cast<display::DisplayObject>(told)}) {
        bar->setWidth(400);
        bar->setHeight(10);
        run(0.1);
        for (const double x : {4, 396})
            EXPECT_EQ(colorAt(x, bar->y() + 4), 0x00FF00u) << bar->className() << " " << x;
        EXPECT_EQ(colorAt(200, bar->y() + 4), 0xFF00FFu);
    }
}

TEST_F(WidgetsTest, aProgressBarShowsItsShareFromEitherSide) {
    const auto bar = screen->add<ImageProgressBar>(Texture::fromColor(200, 20, 0xFFFF0000));
    std::vector<double> shown;
    bar->valueUpdatedCallback = {bar.get(), [&](double value) { shown.push_back(value); }};
    int completed = 0;
    bar->moveCompleteHandler = {bar.get(), [&] { ++completed; }};
    run(0.1);
    EXPECT_EQ(colorAt(4, 10), 0u) << "empty";

    bar->moveTo(0.25);
    EXPECT_EQ(shown, std::vector<double>{0.25});
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(colorAt(40, 10), 0xFF0000u);
    EXPECT_EQ(colorAt(60, 10), 0u);
    bar->setFromLeftToRight(false);
    EXPECT_EQ(colorAt(40, 10), 0u);
    EXPECT_EQ(colorAt(160, 10), 0xFF0000u);
    EXPECT_EQ(bar->lineOffsetX(), 150);

    bar->moveTo(1, 1);
    run(0.5);
    bar->moveTo(0, 1); // From where it is; the first move never completes.
    run(2);
    EXPECT_EQ(bar->displayedValue(), 0);
    EXPECT_EQ(completed, 2);
}

TEST_F(WidgetsTest, layersOfARowAreDrawnTogether) {
    const auto row = screen->add<SmartDisplayObjectContainer>();
    for (int i = 0; i < 2; ++i) { // Two pictures that overlap, each with a text on it.
        const auto item = row->add<SmartDisplayObjectContainer>();
        item->setX(i * 50);
        item->add<SmartImage>(Texture::fromColor(100, 100, 0xFF0000FF))->layerIndex = 1;
        const auto text = item->add<SmartImage>(Texture::fromColor(100, 20, 0xFFFF0000));
        text->layerIndex = 2;
    }
    run(0.2);
    EXPECT_EQ(colorAt(75, 10), 0xFF0000u);
    row->setChildIndex(*row->childAt(0), 1);
    EXPECT_EQ(colorAt(75, 60), 0x0000FFu);
    row->setRenderByLayersEnabled(true);
    row->childAt(0)->setY(50);
    EXPECT_EQ(colorAt(120, 60), 0xFF0000u) << "the text of the lower item lies above the picture of the upper one";
}

TEST_F(WidgetsTest, layersForgetAFrameThatBrokeOff) {
    class Broken : public SmartImage {
    public:
        void render(display::Painter&) override { throw platform::Error("a broken view"); }

    protected:
        Broken() : SmartImage(Texture::fromColor(10, 10, 0xFF0000FF)) {}
    };
    const auto row = screen->add<SmartDisplayObjectContainer>();
    row->setRenderByLayersEnabled(true);
    row->add<SmartImage>(Texture::fromColor(10, 10, 0xFF0000FF));
    row->add<Broken>();
    run(0.1);
    while (row->childCount() > 0)
        row->removeChildAt(0, true);
    row->add<SmartImage>(Texture::fromColor(100, 100, 0xFFFF0000));
    run(0.1);
    EXPECT_EQ(colorAt(50, 50), 0xFF0000u);
}

TEST_F(WidgetsTest, aFrozenWindowFadesAsOnePicture) {
    const auto frame = screen->add<FreezableContainer>();
    const auto content = create<SimpleGroup>();
    content->addChild(create<SmartImage>(Texture::fromColor(200, 200, 0xFF00FF00)));
    content->addChild(create<SmartImage>(Texture::fromColor(200, 200, 0xFFFF0000)));
    frame->setContentObject(content);
    frame->setAlpha(0.5);
    run(0.2);
    EXPECT_EQ(colorAt(100, 100), 0x804000u) << "both shine through";
    frame->freeze();
    EXPECT_EQ(colorAt(100, 100), 0x800000u);
    frame->setFrozenContentScale(0.5);
    EXPECT_EQ(colorAt(20, 20), 0u);
    EXPECT_EQ(colorAt(100, 100), 0x800000u);
    EXPECT_EQ(frame->width(), 200);
    frame->unfreeze();
    EXPECT_EQ(colorAt(20, 20), 0x804000u);
}

namespace {

class Tooltip : public SimpleGroup, public ITooltip {
public:
    static inline std::vector<std::string> log;
    void setData(const std::any& data) override { log.push_back(std::any_cast<std::string>(data)); }
    void setTargetPosition(const display::Rectangle& bounds) override {
        log.push_back("at " + std::to_string(int(bounds.x)) + " to " + std::to_string(int(bounds.right())));
    }

protected:
    Tooltip() = default;
    void destroy() override {
        log.emplace_back("gone");
        SimpleGroup::destroy();
    }
};

} // namespace

TEST_F(WidgetsTest, tooltipsOpenWithATapAndGoWithTheNextTouch) {
    using Log = std::vector<std::string>;
    auto& log = Tooltip::log;
    const auto layer = create<SmartDisplayObjectContainer>();
    layer->setTouchable(false);
    display->stage().addChild(layer);
    TooltipOrganizer::init(layer);
    std::vector<std::shared_ptr<SmartDisplayObjectContainer>> carriers;
    for (int i = 0; i < 2; ++i) {
        const auto carrier = screen->add<SmartDisplayObjectContainer>();
        carrier->setScale(1 + i);
        carrier->setSize(100, 100);
        carrier->setX(i * 200);
        carrier->setTooltip<Tooltip>(std::string("tooltip ") + char('1' + i));
        carriers.push_back(carrier);
    }
    run(0.1);
    const auto take = [&] { return std::exchange(log, {}); };

    tap(50, 50);
    EXPECT_EQ(take(), (Log{"tooltip 1", "at 0 to 100"}));
    tap(50, 50);
    EXPECT_EQ(take(), Log{}) << "it stays";
    press(250, 50);
    EXPECT_EQ(take(), (Log{"gone"}));
    move(278, 78);
    release(278, 78);
    EXPECT_EQ(take(), (Log{"tooltip 2", "at 200 to 300"}));
    carriers[1]->setTooltip<Tooltip>(std::string("new"));
    EXPECT_EQ(take(), (Log{"gone", "new", "at 200 to 300"}));
    press(600, 600);
    EXPECT_EQ(take(), (Log{"gone"}));
    release(600, 600);

    press(50, 50);
    move(80, 50);
    release(80, 50);
    EXPECT_EQ(take(), Log{}) << "no tap any more";
    tap(50, 50);
    take();
    carriers[0]->removeFromParent();
    EXPECT_EQ(take(), (Log{"gone"}));

    press(250, 50);
    display->touches().cancel(); // A window opens over the finger, say.
    EXPECT_EQ(take(), Log{}) << "nobody has tapped";

    const auto button = screen->add<toolkit::SimpleButton>();
    button->setSize(100, 100);
    button->setTooltip<Tooltip>(std::string("button"));
    int triggered = 0;
    button->addEventListener(toolkit::ButtonComponent::TRIGGERED, [&] { ++triggered; });
    run(0.1);
    tap(50, 50);
    EXPECT_EQ(take(), (Log{"button", "at 0 to 100"}));
    EXPECT_EQ(triggered, 1);
}

TEST_F(WidgetsTest, aTextInputIsEditedAboveTheStageAndShownInIt) {
    const auto input = screen->add<SmartTextInput>();
    const auto other = screen->add<SmartTextInput>();
    other->setY(300);
    input->setRestrict("a-zа-я");
    input->setMaxChars(5);
    std::string log;
    for (const auto type : {SmartTextInput::FOCUS_IN, SmartTextInput::FOCUS_OUT, SmartTextInput::ENTER_PRESSED})
        input->addEventListener(type, {input.get(), [&log, type] { log += std::string(type) + " "; }});
    run(0.1);

    tap(100, 20);
    EXPECT_TRUE(input->isEditing());
    platform::TextInputEvent typed("Иgr1аab");
    window->dispatchEvent(typed);
    EXPECT_EQ(input->text(), "grаab");
    press(platform::Key::ENTER);
    EXPECT_FALSE(input->isEditing());
    EXPECT_EQ(log, "focusIn enterPressed focusOut ");

    log.clear();
    tap(100, 20);
    tap(100, 320); // Another one takes the keyboard.
    EXPECT_FALSE(input->isEditing());
    EXPECT_TRUE(other->isEditing());
    FocusOrganizer::clearFocus();
    EXPECT_FALSE(other->isEditing());
}

TEST_F(WidgetsTest, aScreenAtRestIsNeitherLaidOutNorDrawnAgain) {
    const auto picture = Texture::fromColor(60, 40, 0xFF00FF00);
    const auto column = screen->add<VerticalGroup>();
    column->setWidth(400);
    column->add<SimpleButton>(picture)->setSize(200, 50);
    column->add<HScaleProgressBar>(picture, picture)->setWidthType(SizeType::FILL);
    column->add<ImageProgressBar>(picture)->moveTo(0.5);
    column->add<ScaleImage>(picture)->setWidthType(SizeType::FILL);
    column->add<SmartTextInput>();
    column->add<SmartTextField>()->setText("text");
    const auto list = column->add<VerticalScrollableGroup>();
    list->setSize(300, 100);
    list->addContentObject(create<SmartImage>(Texture::fromColor(60, 400, 0xFF00FF00)));
    run(1);
    const auto changes = display::DisplayObject::changeCount();
    run(1);
    EXPECT_EQ(display::DisplayObject::changeCount(), changes);
}

TEST_F(WidgetsTest, theKeyboardGoesWithTheBoxThatHadIt) {
    const auto row = screen->add<SimpleGroup>();
    auto input = row->add<SmartTextInput>();
    run(0.1);
    input->focus();
    ASSERT_TRUE(display->focus());
    row->setPosition(200, 100);
    run(0.1);
    EXPECT_EQ(display->focus()->x(), 200) << "the field follows its box";
    row->removeFromParent();
    EXPECT_FALSE(display->focus());
    EXPECT_FALSE(input->isEditing());

    screen->addChild(row);
    input->focus();
    ASSERT_TRUE(display->focus());
    input->dispose();
    EXPECT_FALSE(display->focus());
}

TEST_F(WidgetsTest, picturesTurnAndMirrorInsideTheirImage) {
    // A clock's hours at the corners: 11 1 / 7 5.
    const auto image = create<SmartImage>(Texture::fromColor(10, 10, 0xFFFFFFFF));
    const auto corners = [&] {
        std::string hours;
        for (int corner = 0; corner < 4; ++corner) {
            const auto place = image->textureCoordinates(corner);
            hours += place.y == 0 ? (place.x == 0 ? "11 " : "1 ") : place.x == 0 ? "7 " : "5 ";
        }
        return hours;
    };
    EXPECT_EQ(corners(), "11 1 7 5 ");
    ImageUtils::rotateTextureClockwise(*image, 1);
    EXPECT_EQ(corners(), "7 11 5 1 ");
    ImageUtils::rotateTextureCounterClockwise(*image, 5);
    EXPECT_EQ(corners(), "11 1 7 5 ");
    ImageUtils::rotateTextureClockwise(*image, -1);
    image->setFlipHorizontally(true);
    EXPECT_EQ(corners(), "1 11 5 7 ");
    image->setFlipVertically(true);
    EXPECT_EQ(corners(), "5 7 1 11 ");
}

TEST_F(WidgetsTest, aSpriteShowsNothingBesideItsClip) {
    const auto field = screen->add<SmartSprite>();
    field->setClip({0, 0, 420, 420});
    const auto cell = field->add<SmartImage>(Texture::fromColor(70, 70, 0xFFFF0000));
    cell->setY(-35);
    field->setPosition(100, 100);
    run(0.1);
    EXPECT_EQ(colorAt(110, 90), 0u);
    EXPECT_EQ(colorAt(110, 110), 0xFF0000u);
    EXPECT_EQ(field->hitTest({10, -10}), nullptr);
    EXPECT_EQ(field->hitTest({10, 10}), cell.get());
}
