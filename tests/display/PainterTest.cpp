#include "display/Filter.h"
#include "display/Gpu.h"
#include "display/Image.h"
#include "display/RenderTexture.h"
#include "tests/display/DisplayFixture.h"

using namespace display;
using platform::create;

namespace {

/// Small scenes that are read back pixel by pixel.
class PainterTest : public DisplayFixture {
protected:
    PainterTest() {
        root = display->createRoot<Sprite>();
        frames(1);
    }

    std::shared_ptr<Quad> addQuad(Container& parent, const Rectangle& area, uint32_t rgb) {
        const auto quad = parent.add<Quad>(area.width, area.height, rgb);
        quad->setPosition(area.x, area.y);
        return quad;
    }
    /// The colours of a row, one letter for each ten pixels.
    std::string row(int y) {
        const auto picture = display->takePicture();
        std::string letters;
        for (int x = 5; x < picture.width; x += 10) {
            const auto* c = picture.at(x, y);
            const int bits = (c[0] > 127) * 4 + (c[1] > 127) * 2 + (c[2] > 127);
            letters += ".bgcrmyw"[bits];
        }
        return letters;
    }

    std::shared_ptr<Sprite> root;
};

constexpr uint32_t RED = 0xFF0000, GREEN = 0x00FF00, BLUE = 0x0000FF, WHITE = 0xFFFFFF;

/// Shows half of the picture it is given.
class HalfFilter : public Filter {
public:
    void draw(Painter& painter, const TexturePtr& picture, const Rectangle& area) override {
        const Effect effect{&Program::get("half", R"(
            void main() { gl_FragColor = uv.x < 0.5 ? texture2D(t0, uv) : vec4(0.0); })")};
        painter.keep(picture);
        painter.setEffect(&effect);
        const auto corner = [&](float u, float v) {
            return Vertex{float(area.x + u * area.width), float(area.y + v * area.height), u, v};
        };
        painter.addQuad(picture->storage().get(), {corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1)}, true);
        painter.setEffect(nullptr);
    }
};

} // namespace

TEST_F(PainterTest, plainColoursAreThereFromTheFirstFrameOfAContext) {
    addQuad(*root, {0, 0, 200, 100}, WHITE);
    display->loseContext();
    loop.advance(17);
    EXPECT_EQ(row(50), "wwwwwwwwwwwwwwwwwwww");
}

TEST_F(PainterTest, whatCoversEverythingHidesItUnlessItIsSeenThrough) {
    addQuad(*root, {0, 0, 200, 100}, RED);
    const auto cover = addQuad(*root, {0, 0, 200, 100}, BLUE);
    addQuad(*root, {50, 0, 20, 100}, GREEN);
    EXPECT_EQ(row(50), "bbbbbggbbbbbbbbbbbbb");

    cover->setFilter(std::make_shared<HalfFilter>());
    EXPECT_EQ(row(50), "bbbbbggbbbrrrrrrrrrr");
    cover->setX(100);
    EXPECT_EQ(row(50), "rrrrrggrrrbbbbbbbbbb");
    cover->setX(0);
    cover->setFilter(nullptr);
    cover->setAlpha(0.2);
    EXPECT_EQ(row(50), "rrrrrggrrrrrrrrrrrrr");
}

TEST_F(PainterTest, picturesOfAllSizesMayFollowEachOther) {
    const auto addImage = [&](uint32_t rgb, double x, double width) {
        const auto image = root->add<Image>(Texture::fromColor(1, 1, 0xFE000000 | rgb)); // All are blended alike.
        image->stretch(width, 100);
        image->setX(x);
        return image;
    };
    // Large ones go by themselves, small ones together.
    addImage(RED, 0, 200);
    addImage(GREEN, 0, 10);
    addImage(BLUE, 10, 10);
    const auto large = addImage(WHITE, 30, 170);
    addImage(RED, 110, 20);
    frames(3);
    EXPECT_EQ(row(50), "gbrwwwwwwwwrrwwwwwww");
    large->setColor(GREEN);
    EXPECT_EQ(row(50), "gbrggggggggrrggggggg");
}

TEST_F(PainterTest, clipsAndMasksCutEachOther) {
    const auto outer = root->add<Sprite>();
    outer->setClip({20, 0, 100, 100});
    const auto inner = outer->add<Sprite>();
    inner->setX(60);
    inner->setClip({0, 0, 100, 100});
    addQuad(*inner, {-60, 0, 200, 100}, RED);
    EXPECT_EQ(row(50), "......rrrrrr........");

    const auto mask = create<Quad>(40, 200); // Leans a little, so it is no mere clip.
    mask->setRotation(0.001);
    mask->setPosition(20, -50);
    inner->setMask(mask);
    EXPECT_EQ(row(50), "........rrrr........");
    const auto after = addQuad(*root, {0, 0, 30, 100}, GREEN);
    EXPECT_EQ(row(50), "ggg.....rrrr........") << "what follows is free again";
    mask->setWidth(0);
    EXPECT_EQ(row(50), "ggg.................");
    inner->setMask(nullptr);
    outer->setClip({});
    EXPECT_EQ(row(50), "ggg...rrrrrrrrrr....");
}

TEST_F(PainterTest, aMaskLeavesNoTraceOfItsOwn) {
    const auto mask = create<Container>();
    const auto leaning = create<Quad>(10, 100);
    leaning->setRotation(0.001);
    addQuad(*mask, {0, 0, 40, 100}, RED)->setMask(leaning);
    addQuad(*mask, {60, 0, 40, 100}, RED)->setFilter(std::make_shared<StillFilter>());
    const auto masked = addQuad(*root, {0, 0, 200, 100}, GREEN);
    masked->setMask(mask);
    EXPECT_EQ(row(50), "gggg..gggg..........") << "what is masked in a mask counts whole";
}

TEST_F(PainterTest, aFilterSeesAllThatIsDrawnAndFollowsItsChanges) {
    // A view that tells a smaller size than it draws.
    class Overhanging : public Container {
    public:
        Rectangle bounds(const DisplayObject* target) const override {
            return matrixTo(target ? target : this).bounds({0, 0, 40, 100});
        }

    protected:
        Overhanging() = default;
    };
    const auto view = root->add<Overhanging>();
    view->setX(50);
    addQuad(*view, {-20, 0, 80, 100}, RED);
    view->setFilter(std::make_shared<StillFilter>());
    EXPECT_EQ(row(50), "...rrrrrrrr.........");

    const auto deep = view->add<Container>()->add<Container>();
    const auto quad = addQuad(*deep, {0, 0, 20, 100}, BLUE);
    EXPECT_EQ(row(50), "...rrbbrrrr.........");
    quad->setX(20);
    EXPECT_EQ(row(50), "...rrrrbbrr.........");

    RenderTexture canvas(20, 100);
    deep->add<Image>(canvas.texture());
    EXPECT_EQ(row(50), "...rrrrbbrr.........");
    canvas.draw(*create<Quad>(20, 100, GREEN));
    EXPECT_EQ(row(50), "...rrggbbrr.........") << "the picture has changed, though no object has";
}

TEST_F(PainterTest, aSnapshotIsAsSharpAsTheScreen) {
    display->setStageSize(100, 50); // Two pixels for each of the stage.
    const auto stripes = create<Container>();
    for (int i = 0; i < 50; ++i)
        addQuad(*stripes, {i * 1.0, 0, 0.5, 50}, WHITE);
    RenderTexture snapshot(51, 49);
    snapshot.draw(*stripes);
    EXPECT_EQ(snapshot.texture()->width(), 51);
    EXPECT_EQ(snapshot.texture()->height(), 49);
    root->add<Image>(snapshot.texture());
    for (const auto& [x, rgb] : {std::pair(40, WHITE), {41, 0u}, {90, WHITE}, {91, 0u}})
        EXPECT_EQ(pixel(x, 20), rgb) << x;
}

TEST_F(PainterTest, drawsIntoTexturesWhatTheObjectIsNotWhatItsParentsAre) {
    const auto parent = root->add<Container>();
    parent->setPosition(0, 500);
    parent->setAlpha(0);
    const auto object = parent->add<Container>();
    object->setPosition(20, 0);
    addQuad(*object, {0, 0, 20, 100}, WHITE);
    addQuad(*object, {20, 0, 20, 100}, RED)->setVisible(false);

    RenderTexture canvas(100, 100);
    root->add<Image>(canvas.texture());
    canvas.draw(*object);
    EXPECT_EQ(row(50), "..ww................");
    canvas.draw(*object, Matrix::translation(60, 0));
    EXPECT_EQ(row(50), "..ww..ww............") << "it keeps what was there";
    object->setBlendMode(BlendMode::MASK);
    canvas.draw(*object);
    EXPECT_EQ(row(50), "..ww..ww............") << "a mask only counts where it is drawn";
    canvas.clear();
    EXPECT_EQ(row(50), "....................");

    RenderTexture passing(100, 100, false);
    root->add<Image>(passing.texture())->setX(100);
    object->setBlendMode(BlendMode::NORMAL);
    passing.draw(*object);
    passing.draw(*object, Matrix());
    EXPECT_EQ(row(50), "..........ww........");
    canvas.draw(*create<Image>(passing.texture()), Matrix::translation(50, 0));
    EXPECT_EQ(row(50), ".....ww...ww........") << "its picture may be drawn into another";

    addQuad(*root, {0, 0, 200, 100}, BLUE);
    root->setChildIndex(*root->childAt(root->childCount() - 1), 0);
    EXPECT_EQ(row(50), "bbbbbwwbbbwwbbbbbbbb");
    display->loseContext();
    frames(2);
    EXPECT_EQ(row(50), "bbbbbbbbbbbbbbbbbbbb") << "empty after a lost context, not black";
}
