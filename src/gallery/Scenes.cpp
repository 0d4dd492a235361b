/*
 * Builds the gallery's demonstration pages, each by a function that fills the container it is
 * given. `scenes` pairs the functions with their names. Most pages are static trees of images,
 * quads and texts made with the functions of Materials; those with motion hand callbacks or tweens
 * to the game's `FrameClock`, which run on after the builder has returned. `buildOverlay` puts
 * nearly everything into the overlay of the current display instead of into its page. Positions
 * are written out in page coordinates, so moving one element usually means moving its caption and
 * backdrop too.
 */
#include "Scenes.h"

#include "Materials.h"
#include "WidgetScenes.h"
#include "display/BitmapScale.h"
#include "display/Circle.h"
#include "display/Container3D.h"
#include "display/Display.h"
#include "display/Filter.h"
#include "display/FrameClock.h"
#include "display/Image.h"
#include "display/RenderTexture.h"
#include "display/TextInputField.h"
#include "display/Tween.h"

#include <cmath>
#include <numbers>

namespace gallery {

using namespace display;

namespace {

constexpr double PI = std::numbers::pi;
constexpr uint32_t CAPTION = 0xB9C4D6;

// Many images may share one texture: colour, alpha and transformation are set on the image and
// leave the others alone.
std::shared_ptr<Image> addImage(Container& parent, const TexturePtr& texture, double x, double y) {
    const auto image = parent.add<Image>(texture);
    image->setPosition(x, y);
    return image;
}

std::shared_ptr<Quad> addQuad(Container& parent, const Rectangle& area, uint32_t rgb) {
    const auto quad = parent.add<Quad>(area.width, area.height, rgb);
    quad->setPosition(area.x, area.y);
    return quad;
}

} // namespace

const std::vector<Scene>& scenes() {
    // Built at the first call and kept, so references to the list and its entries stay valid until
    // the program ends.
    static const std::vector<Scene> all{
        {"pictures", buildPictures},
        {"blending", buildBlending},
        {"text", buildText},
        {"masks", buildMasks},
        {"filters", buildFilters},
        {"render textures", buildRenderTextures, true},
        {"space", buildSpace},
        {"tweens", buildTweens},
        {"overlay", buildOverlay},
        {"skeletons", buildSkeletons},
        {"layouts", buildLayouts},
        {"layers", buildLayers},
        {"buttons", buildButtons},
        {"frames", buildFrames},
        {"progress", buildProgress},
        {"lists", buildLists},
        {"inputs", buildInputs},
        {"windows", buildWindows},
    };
    return all;
}

void buildPictures(Container& page) {
    const auto ruby = gem(96, 0xE0364A);
    addText(page, "as it is, tinted, mirrored, turned, half transparent", 30, 20, 18, CAPTION);
    addImage(page, ruby, 30, 50);
    addImage(page, ruby, 140, 50)->setColor(0x60FF80);
    const auto sun = landscape(96, 96);
    addImage(page, sun, 250, 50);
    // A scale of -1 flips the image about its own left edge, so it is placed at its right end and
    // covers 360 to 456.
    const auto mirrored = addImage(page, sun, 360 + 96, 50);
    mirrored->setScaleX(-1);
    // With the pivot in the middle of the 96 pixels, the position names the centre: 518, 98 puts
    // it at the same height as its neighbours, and turning and scaling don't shift it.
    const auto turned = addImage(page, sun, 518, 98);
    turned->setPivotX(48);
    turned->setPivotY(48);
    turned->setRotation(PI / 6);
    turned->setScale(0.8);
    addImage(page, ruby, 600, 50)->setAlpha(0.5);

    addText(page, "regions: whole, trimmed, turned", 30, 170, 18, CAPTION);
    const auto sheet = landscape(128, 64);
    const auto region = [&](Texture::Region part) { return std::make_shared<Texture>(sheet, part); };
    addQuad(page, {30, 200, 128, 64}, 0x20283A);
    addImage(page, sheet, 30, 200);
    // As large as the trimmed region's full box of 80 by 80, so the part that the region leaves
    // out shows up as this colour.
    addQuad(page, {180, 200, 80, 80}, 0x20283A);
    addImage(page, region({{30, 0, 60, 40}, {-10, -20, 80, 80}}), 180, 200);
    addImage(page, region({{0, 0, 100, 64}, {}, true}), 290, 200);

    addText(page, "colours of corners, slices, tiles", 400, 170, 18, CAPTION);
    // The quad's own colour doesn't matter, as all four corners are coloured below.
    const auto band = addQuad(page, {400, 200, 120, 80}, 0);
    band->setCorner(0, 0xFF7040);
    band->setCorner(1, 0xFFE060);
    band->setCorner(2, 0x3050FF, 0.2);
    band->setCorner(3, 0x9030FF, 1);
    // The rectangle is the middle slice: 10 + 12 + 10 makes the 32 pixels of `frame`.
    const auto sliced = page.add<BitmapScale>(frame(), Rectangle{10, 10, 12, 12});
    sliced->setPosition(540, 200);
    sliced->setSize(140, 80);
    const auto tiles = addImage(page, tile(), 700, 200);
    // Stretches 16 by 16 pixels to 128 by 80, eight tiles by five.
    tiles->setScaleX(128 / 16.0);
    tiles->setScaleY(80 / 16.0);
    // Corners count left to right, then down, so corner 3 gets (8, 5). Coordinates up to the
    // number of tiles undo the stretching: each repetition is 16 pixels again. This needs a
    // texture made with `isRepeated`.
    for (int corner = 0; corner < 4; ++corner)
        tiles->setTextureCoordinates(corner, {corner % 2 * 8.0, corner / 2 * 5.0});

    addText(page, "a tree: what its parent does, it does too", 30, 310, 18, CAPTION);
    const auto parent = page.add<Container>();
    parent->setPosition(200, 450);
    parent->setRotation(-0.15);
    // Five arms, 72 degrees apart, grow from scale 0.5 to 0.98, and their stones from alpha 0.4 to
    // 1. All of it is turned once more by the parent.
    for (int i = 0; i < 5; ++i) {
        const auto arm = parent->add<Container>();
        arm->setRotation(i * 2 * PI / 5);
        arm->setScale(0.5 + i * 0.12);
        // -32 is half the stone's height, which centres it on the arm's axis.
        const auto stone = addImage(*arm, gem(64, 0x4080FF), 50, -32);
        stone->setAlpha(0.4 + 0.15 * i);
    }
    addImage(page, landscape(400, 180), 430, 330);
}

void buildBlending(Container& page) {
    const struct {
        const char* name;
        BlendMode mode;
    } modes[] = {{"normal", BlendMode::NORMAL}, {"add", BlendMode::ADD}, {"screen", BlendMode::SCREEN},
        {"none", BlendMode::NONE}};
    const auto back = landscape(190, 190);
    double x = 25;
    for (const auto& [name, mode] : modes) {
        addText(page, name, x, 20, 20, CAPTION);
        addImage(page, back, x, 50);
        const auto group = page.add<Container>();
        group->setPosition(x + 20, 70);
        // Set on the group alone; the gems name no mode of their own, so the page shows what the
        // group's mode does to them.
        group->setBlendMode(mode);
        addImage(*group, gem(90, 0xFF4040), 0, 0);
        addImage(*group, gem(90, 0x40FF60), 60, 10);
        addImage(*group, gem(90, 0x5060FF), 30, 60)->setAlpha(0.6);
        // Pictures of 190 with a gap of 17.
        x += 207;
    }
    addText(page, "overlapping children fade one by one; colours multiply down", 25, 265, 18, CAPTION);
    for (int i = 0; i < 4; ++i) {
        const auto group = page.add<Container>();
        group->setPosition(25 + i * 207, 300);
        // Alpha goes 1, 0.75, 0.5, 0.25 and multiplies with that of the child: the blue quad in
        // the last group ends at 0.25 * 0.7 = 0.175. Since each quad fades by itself, the red one
        // shows through where they overlap.
        group->setAlpha(1 - i * 0.25);
        addQuad(*group, {0, 0, 120, 120}, 0xE05030);
        addQuad(*group, {50, 50, 120, 120}, 0x30A0E0)->setAlpha(0.7);
    }
}

void buildText(Container& page) {
    // The texts on this page keep to the characters that `makeFont` draws: ASCII, Russian letters
    // and seven extra signs. Another character would need to be added there first.
    const auto title = addText(page, "Дуэль начинается!", 30, 15, 48);
    title->setFontName("gold");
    addText(page, "The quick brown fox — 0123456789 «№ ×»", 30, 85, 24);
    addText(page, "Съешь же ещё этих мягких французских булок", 30, 120, 24, 0xF0CA57);

    const std::string story =
        "A field of six by six cells lies between two players. Who joins three stones of one kind "
        "strikes, heals or charges a spell.";
    const char* aligns[] = {"left", "center", "right"};
    for (int i = 0; i < 3; ++i) {
        addQuad(page, {30.0 + i * 270, 170, 250, 150}, 0x20283A);
        const auto box = addText(page, story, 30.0 + i * 270, 170, 18);
        box->setHorizontalAlign(aligns[i]);
        box->setWidth(250);
        // `addText` leaves the field growing with its text. The mode becomes NONE before the final
        // width and height are given, so that the box stays 250 by 150 and the alignment has room
        // to show.
        box->setAutoSize(TextAutoSize::NONE);
        box->setWidth(250);
        box->setHeight(150);
    }
    const struct {
        const char* name;
        TextAutoSize mode;
    } modes[] = {{"none", TextAutoSize::NONE}, {"horizontal", TextAutoSize::HORIZONTAL},
        {"vertical", TextAutoSize::VERTICAL}, {"both", TextAutoSize::BOTH}};
    for (int i = 0; i < 4; ++i) {
        const double x = 30.0 + i * 205;
        addText(page, modes[i].name, x, 340, 16, CAPTION);
        // Its size is provisional. It has to be added before the field to lie behind it, but the
        // right size is known only when the field has its mode.
        const auto back = addQuad(page, {x, 365, 10, 10}, 0x2E4A3A);
        const auto field = addText(page, "grows as its\nmode says so", x, 365, 20);
        // Each field starts from the same fixed box of 90 by 100, so that the differences come
        // from the mode alone. The backdrop then takes the size that the field reports.
        field->setAutoSize(TextAutoSize::NONE);
        field->setWidth(90);
        field->setHeight(100);
        field->setAutoSize(modes[i].mode);
        back->resize(field->width(), field->height());
    }
    double x = 30;
    // The sizes are 10, 14, 18 and 22. Subtracting half the size keeps the texts roughly on one
    // middle line, and each begins 20 after the measured end of the one before.
    for (int size = 10; size <= 22; size += 4)
        x += addText(page, "one page, all sizes", x, 500 - size / 2.0, size)->width() + 20;
}

void buildMasks(Container& page) {
    const auto picture = landscape(200, 200);
    addText(page, "a picture as mask", 30, 15, 18, CAPTION);
    const auto jewel = addImage(page, picture, 30, 45);
    // This mask has no parent, so it lies in the coordinates of the picture that it cuts. Both are
    // 200 by 200 and cover each other exactly.
    jewel->setMask(platform::create<Image>(gem(200, 0xFFFFFF)));

    addText(page, "a turned mask in another", 300, 15, 18, CAPTION);
    const auto outer = page.add<Container>();
    outer->setPosition(400, 145);
    // Pivoted at its centre and turned by 45 degrees, the square reaches about 106 in each
    // direction. The contents end at 100, so the diamond's tips look slightly cut.
    const auto diamond = platform::create<Quad>(150, 150);
    diamond->setPivotX(75);
    diamond->setPivotY(75);
    diamond->setRotation(PI / 4);
    outer->setMask(diamond);
    const auto inner = outer->add<Container>();
    const auto hole = platform::create<Quad>(150, 110);
    hole->setPivotX(75);
    hole->setPivotY(55);
    hole->setRotation(PI / 8);
    inner->setMask(hole);
    addQuad(*outer, {-100, -100, 200, 200}, 0x7A2E4A);
    // `inner` was added before the purple quad and would be hidden by it. Index 1 puts it on top.
    outer->setChildIndex(*inner, 1);
    addImage(*inner, picture, -100, -100);

    addText(page, "clips: upright and turned", 580, 15, 18, CAPTION);
    for (int i = 0; i < 2; ++i) {
        const auto window = page.add<Sprite>();
        window->setPosition(580 + i * 150, 60);
        window->setClip({0, 0, 110, 150});
        window->setRotation(i * 0.3);
        // Larger than the clip on every side, and the gem crosses its lower right corner, so both
        // would show if clipping failed.
        addImage(*window, picture, -40, -20);
        addImage(*window, gem(80, 0xFFD040), 60, 100);
    }

    addText(page, "a mask of size nothing hides; a mask in the tree keeps its place there", 30, 290, 18, CAPTION);
    // Red as an alarm: if any of it is seen, an empty mask has been treated as no mask.
    const auto hidden = addQuad(page, {30, 320, 100, 100}, 0xFF0000);
    hidden->setMask(platform::create<Quad>(0, 10));
    const auto bar = page.add<Container>();
    bar->setPosition(180, 330);
    addQuad(*bar, {0, 0, 400, 40}, 0x3A2A50);
    const auto filling = addQuad(*bar, {0, 0, 400, 40}, 0x50E080);
    // The mask is a child of `bar` beside the filling, so its own position counts: of the 400 by
    // 40 filling, 250 by 30 remain, starting 5 down. Changing its width is enough to move the
    // level.
    const auto level = addQuad(*bar, {0, 5, 250, 30}, 0xFFFFFF);
    filling->setMask(level);
}

void buildFilters(Container& page) {
    const auto picture = landscape(180, 160);
    // The filter sits on the group, so it works on picture and gem together. The group is returned
    // for those cases that also fade or turn it.
    const auto show = [&](const char* name, double x, double y, std::shared_ptr<Filter> filter) {
        addText(page, name, x, y, 18, CAPTION);
        const auto group = page.add<Container>();
        group->setPosition(x, y + 30);
        addImage(*group, picture, 0, 0);
        addImage(*group, gem(90, 0xFF5060), 60, 50);
        group->setFilter(std::move(filter));
        return group;
    };
    // Red, green and blue get the same row and so become equal, which is grey. The fifth number of
    // a row is added at the end, and the last row passes alpha on unchanged.
    const auto matrix = [](double r, double g, double b, double offset) {
        return std::make_shared<ColorMatrixFilter>(
            ColorMatrixFilter::Rows{r, g, b, 0, offset, r, g, b, 0, offset, r, g, b, 0, offset, 0, 0, 0, 1, 0});
    };
    show("none", 30, 20, nullptr);
    show("grey", 235, 20, matrix(0.299, 0.587, 0.114, 25.5));
    // These weights sum to 0.8 instead of 1, which lowers the contrast besides taking the colour
    // away.
    show("dark grey", 440, 20, matrix(0.2392, 0.4696, 0.0912, 25.6));
    show("bright", 645, 20,
        std::make_shared<ColorMatrixFilter>(
            ColorMatrixFilter::Rows{1, 0, 0, 0, 92, 0, 1, 0, 0, 92, 0, 0, 1, 0, 92, 0, 0, 0, 1, 0}));
    show("blurred across", 30, 270, std::make_shared<BlurFilter>(3, 0, 0.5));
    show("blurred both ways", 235, 270, std::make_shared<BlurFilter>(4, 4));
    show("grey, fading", 440, 270, matrix(0.299, 0.587, 0.114, 0))->setAlpha(0.5);
    const auto turned = show("grey, turned", 645, 270, matrix(0.299, 0.587, 0.114, 0));
    // Turning by 0.3 about the upper left corner swings the lower one to the left by 160 * 0.8 *
    // sin(0.3), about 38. From 690 it comes to about 652, back in its column.
    turned->setPosition(690, 310);
    turned->setScale(0.8);
    turned->setRotation(0.3);
}

void buildRenderTextures(Container& page) {
    // A picture that grows while it is shown: each step puts another stone on it.
    const auto canvas = std::make_shared<RenderTexture>(380, 380);
    addText(page, "drawn step by step into one texture", 30, 20, 18, CAPTION);
    addQuad(page, {30, 50, 380, 380}, 0x20283A);
    addImage(page, canvas->texture(), 30, 50);
    const auto stone = platform::create<Image>(gem(60, 0x50C0FF));
    stone->setPivotX(30);
    stone->setPivotY(30);
    // The callback holds copies of what it captures and can't change them. Sharing the counter
    // lets it keep counting from call to call.
    const auto step = std::make_shared<int>(0);
    FrameClock::game().repeatCall(
        [=] {
            // The repeated call isn't cancelled; after 40 steps, about 0.8 seconds, it just does
            // nothing.
            if (++*step > 40)
                return;
            const double angle = *step * 0.45;
            stone->setAlpha(0.3 + *step / 60.0);
            stone->setScale(0.4 + *step / 60.0);
            // A spiral round the middle of the canvas, 3.6 further out each time. At step 40 it is
            // 144 out with a stone of radius 32, which makes 176 of the 190 available.
            stone->setPosition(190 + *step * 3.6 * std::cos(angle), 190 + *step * 3.6 * std::sin(angle));
            canvas->draw(*stone);
        },
        0.02);

    addText(page, "one of a view, shown four times", 450, 20, 18, CAPTION);
    // Belongs to no page; the callback's copy of the pointer keeps it alive until it has been
    // drawn.
    const auto view = platform::create<Container>();
    addImage(*view, landscape(170, 170), 0, 0);
    addImage(*view, gem(80, 0xFF8040), 45, 60);
    addText(*view, "snapshot", 38, 140, 20);
    view->setAlpha(0.9);
    const auto snapshot = std::make_shared<RenderTexture>(170, 170);
    // The four images below are added before this runs. They hold the same texture, so one later
    // drawing fills all of them.
    FrameClock::game().delayCall([=] { snapshot->draw(*view, Matrix()); }, 0.1);
    for (int i = 0; i < 4; ++i) {
        const auto copy = addImage(page, snapshot->texture(), 450 + i % 2 * 190, 50 + i / 2 * 190);
        copy->setColor(i == 0 ? 0xFFFFFF : i == 1 ? 0xFFB0B0 : i == 2 ? 0xB0FFB0 : 0xB0B0FF);
    }
}

void buildSpace(Container& page) {
    const auto face = landscape(150, 200);
    // The contents lie from -75 to 75 and from -100 to 100, with the origin in the middle, so that
    // a card turns about its centre.
    const auto addCard = [&](double x, double y) {
        const auto card = page.add<Container3D>();
        card->setPosition(x, y);
        addImage(*card, face, -75, -100);
        const auto border = card->add<BitmapScale>(frame(), Rectangle{10, 10, 12, 12});
        border->setPosition(-75, 50);
        border->setSize(150, 50);
        addText(*card, "Griffin", -38, 62, 22, 0xFFE9A8);
        addImage(*card, gem(50, 0xD040FF), -25, -90);
        return card;
    };
    addText(page, "turned about y, about x, both and its own plane, far away", 30, 15, 18, CAPTION);
    addCard(110, 160)->setRotationY(PI / 4);
    addCard(300, 160)->setRotationX(-PI / 4);
    const auto thrown = addCard(490, 160);
    thrown->setRotationX(0.6);
    thrown->setRotationY(-0.7);
    thrown->setRotation(0.4);
    // Depth makes it smaller and draws it towards the vanishing point, so its position lies
    // further out than where it appears.
    addCard(850, 40)->setZ(900);

    addText(page, "a card that turns over; a fan of them", 30, 285, 18, CAPTION);
    const auto turning = addCard(110, 420);
    FrameClock::game()
        .tween(turning, 2.4, TransitionFunctions::easeInOut)
        .repeat(0, 0.4)
        .animate(&Container3D::rotationY, &Container3D::setRotationY, 2 * PI);
    // Depth falls from 200 to -40 while the angle goes from 1.1 to -0.1. Later cards are nearer
    // and also drawn later, so the overlap agrees with the depth.
    for (int i = 0; i < 7; ++i) {
        const auto card = addCard(330 + i * 70, 420);
        card->setZ(200 - i * 40);
        card->setRotationY(1.1 - i * 0.2);
    }
}

void buildTweens(Container& page) {
    using F = TransitionFunctions;
    const CurveTransition spin{
        {0, 0, 0.017591, 0.017591}, {0.4592752, 0.7660858, 1.492798, 1.492798}, {1, 1, 0.01166078, 0.01166078}};
    const struct {
        const char* name;
        Transition curve;
    } curves[] = {
        {"linear", F::linear},
        {"easeIn", F::easeIn},
        {"easeOut", F::easeOut},
        {"easeInOut", F::easeInOut},
        {"backOut", F::backOut},
        {"elasticOut", F::elasticOut},
        {"bounceOut", F::bounceOut},
        {"quadIn", F::quadIn},
        {"quadOut", F::quadOut},
        {"quadInOut", F::quadInOut},
        {"quadOutIn", F::quadOutIn},
        {"explosionIn", F::explosionIn},
        {"explosionBigIn", F::explosionBigIn},
        {"sine", F::sine},
        {"rotate", F::rotate},
        {"sin", F::sin},
        {"sinl", F::sinl},
        {"cos", F::cos},
        {"cameraZ", F::cameraZ},
        {"coinRotation", F::coinRotation},
        {"coinFall", F::coinFall},
        {"linearOut", F::linearOut},
        {"keys", spin},
    };
    int place = 0;
    for (const auto& [name, curve] : curves) {
        // Six to a row: place 7 is the second in the second row, at 160, 146. With 23 curves the
        // fourth row holds five.
        const double x = 20 + place % 6 * 140, y = 12 + place / 6 * 134;
        ++place;
        addText(page, name, x, y, 15, CAPTION);
        constexpr double BOTTOM = 84, TOP = 44; // Some curves leave the way from 0 to 1 by as much again.
        addQuad(page, {x, y + TOP, 110, BOTTOM - TOP}, 0x20283A);
        // 221 dots, half a pixel apart, each shifted by 1 so that its 2 by 2 square is centred on
        // the value. 0 lies at BOTTOM and 1 at TOP, which is higher up and therefore the smaller
        // y.
        for (int i = 0; i <= 220; ++i)
            addQuad(page, {x + i / 2.0 - 1, y + BOTTOM - (BOTTOM - TOP) * curve(i / 220.0) - 1, 2, 2}, 0x6FA8FF);
        // The ball runs beside the curve as long as the page is open.
        const auto ball = page.add<Circle>(6, 0xFFD060);
        // Starts at the height of 0 and is tweened to that of 1, so at any time it stands level
        // with the curve's value.
        ball->setPosition(x + 120, y + BOTTOM);
        FrameClock::game().tween(ball, 1.6, curve).repeat(0, 0.5).moveTo(x + 120, y + TOP);
    }
}

void buildOverlay(Container& page) {
    addImage(page, landscape(WIDTH, HEIGHT), 0, 0)->setAlpha(0.35);
    // What is added here isn't a child of `page`, so removing the page alone doesn't take it away.
    auto& overlay = Display::current()->overlay();
    // The format is set for the whole field first and becomes the default; ranges can be coloured
    // only once the text is there.
    const auto addField = [&](const std::string& text, const Rectangle& box, const VectorTextFormat& format) {
        const auto field = overlay.add<VectorTextField>(box.width, box.height);
        field->setFormat(format);
        field->setMultiline(true);
        field->setWordWrap(true);
        field->setText(text);
        field->setPosition(box.x, box.y);
        return field;
    };
    const auto loading = addField("Checking the game's files\n37%", {130, 25, 600, 0},
        {.size = 32, .color = 0x85DBFF, .align = "center", .leading = 3});
    // With word wrap on, the width of 600 stays and only the height, given as 0, follows the text.
    loading->setAutoSize("center");
    const auto label = addField("Continue", {330, 130, 200, 50}, {.size = 40, .color = 0xFFFFFF, .align = "center"});
    label->setShadow(VectorTextField::Shadow());

    const auto log = addField("12:00:01 start\n12:00:02 the server does not answer\n12:00:03 again in 5 seconds",
        {30, 210, 380, 120}, {.size = 14, .color = 0xBBBBBB});
    log->setBackground(0x101010);
    log->setBorder(0x777777);
    // Places count characters, line feeds included. The first line with its feed takes 15 and the
    // next time of day 9 more, so 24 to 50 is "the server does not answer" and 60 to 66 is "again
    // " in the last line. Changing the text means counting anew.
    log->setFormat({.size = 14, .color = 0xFF5050, .isBold = true}, 24, 50);
    log->setFormat({.size = 20, .color = 0x80FF80}, 60, 66);

    const auto input = overlay.add<TextInputField>(380, 36);
    input->setPosition(30, 350);
    input->setFormat({.size = 22, .color = 0x7B6773});
    input->setBackground(0xF2E6D8);
    input->setBorder(0x97848A);
    input->setText("Волшебник-77 types");
    input->focus();
    // Selects "types". Places are characters, not bytes: the nine Cyrillic letters take two bytes
    // each in UTF-8, so the word would begin at byte 22.
    input->setSelection(13, 18);

    const auto panel = overlay.add<Quad>(360, 240, 0x000000);
    panel->setPosition(450, 210);
    panel->setAlpha(0.75);
    for (int i = 0; i < 5; ++i) {
        const auto dot = overlay.add<Circle>(8 + i * 7, 0xFDB975);
        // Radii grow from 8 to 36, and the square term widens the steps from 67 to 79. With even
        // steps of 65 the last two circles, of 29 and 36, would touch.
        dot->setPosition(490 + i * 65 + i * i * 2, 260);
        dot->setAlpha(1 - i * 0.15);
    }
    const auto box = overlay.add<BitmapScale>(frame(), Rectangle{10, 10, 12, 12});
    box->setPosition(470, 320);
    box->setSize(320, 110);
    // Inset by 15 on the left, right and top of the frame behind it. The text has letters such as
    // ü and ß that the gallery's bitmap fonts lack, so it needs a vector font.
    const auto small =
        addField("Small letters stay sharp, since they are drawn at the size of the screen: wie süß, ещё бы.",
            {485, 335, 290, 80}, {.size = 13, .color = 0xFFE9C8});
    // The given height of 80 is only a start: wrapped at 290, the box takes the height of its
    // lines.
    small->setAutoSize("left");
}

} // namespace gallery
