#include "display/Circle.h"
#include "display/Filter.h"
#include "display/Gpu.h"
#include "display/Image.h"
#include "display/QuadBatch.h"
#include "display/RenderTexture.h"
#include "tests/display/DisplayFixture.h"

#include <random>

using namespace display;
using platform::create;

namespace {

class Counted : public Quad {
public:
    static inline int drawings = 0; ///< Of all together.
    void render(Painter& painter) override { ++drawings, Quad::render(painter); }

protected:
    explicit Counted(double x, double width = 10, uint32_t rgb = 0xFFFFFF) : Quad(width, 10, rgb) { setX(x); }
};

using StaticTreeTest = DisplayFixture;

/// Changes something somewhere, as a game does.
class Changer {
public:
    Changer(Container& container, unsigned seed) : _random(seed), _root(container) {
        for (int i = 0; i < 6; ++i) {
            platform::Bitmap bitmap(8, 8);
            for (auto& byte : bitmap.pixels)
                byte = uint8_t(_random());
            _pictures.push_back(Texture::fromBitmap(std::move(bitmap)));
        }
    }

    void change() {
        auto& object = pick(_root);
        switch (number(12)) {
        case 0:
            return add(object);
        case 1:
            return object.setRotation(number(3) * 0.7);
        case 2:
            return object.setScale(1 + number(4) * 0.25);
        case 3:
            return object.setAlpha(number(5) * 0.25);
        case 4:
            return object.setVisible(number(4) > 0);
        case 5:
            return object.setBlendMode(number(2) ? BlendMode::ADD : BlendMode::AUTO);
        case 6:
            if (auto* sprite = dynamic_cast<Sprite*>(&object); sprite && number(2))
                return sprite->setClip({0, 0, number(3) * 60.0, 50});
            return object.setPosition(number(100), number(50));
        case 7:
            if (object.mask())
                object.mask()->setRotation(number(3));
            else
                object.setMask(number(3) ? nullptr : create<Quad>(80, 40));
            return;
        case 8:
            return object.setFilter(number(3) ? nullptr : std::make_shared<StillFilter>());
        case 9:
            if (object.parent() && &object != &_root)
                object.parent()->setChildIndex(object, number(3));
            return;
        case 10:
            if (&object != &_root && number(3) == 0)
                object.removeFromParent();
            return;
        default:
            if (auto* image = dynamic_cast<Image*>(&object))
                number(2) ? image->setTexture(picture()) : image->setColor(uint32_t(_random()) & 0xFFFFFF);
            else if (auto* quad = dynamic_cast<Quad*>(&object))
                quad->setColor(uint32_t(_random()) & 0xFFFFFF);
        }
    }

    /// Into the tree below a place.
    void add(DisplayObject& below) {
        auto* container = dynamic_cast<Container*>(&pick(below));
        if (!container)
            return;
        std::shared_ptr<DisplayObject> child;
        if (number(2))
            child = container->add<Sprite>();
        else if (number(3))
            child = container->add<Counted>(0, number(40), uint32_t(_random()) & 0xFFFFFF);
        else
            child = container->add<Image>(picture());
        child->setPosition(number(60), number(40));
    }

private:
    int number(int end) { return int(_random() % unsigned(end)); }
    const TexturePtr& picture() { return _pictures[size_t(number(int(_pictures.size())))]; }

    DisplayObject& pick(DisplayObject& below) {
        auto* container = dynamic_cast<Container*>(&below);
        if (!container || container->childCount() == 0 || number(4) == 0)
            return below;
        return pick(*container->childAt(number(container->childCount())));
    }

    std::mt19937 _random;
    Container& _root;
    std::vector<TexturePtr> _pictures;
};

} // namespace

TEST_F(StaticTreeTest, whatStandsStillIsNotAskedAgain) {
    const auto root = display->createRoot<Container>();
    const auto still = root->add<Container>()->add<Counted>(20);
    const auto moving = root->add<Container>()->add<Quad>(10, 10);
    frames(3);
    const int before = Counted::drawings;
    for (int i = 0; i < 10; ++i) {
        moving->setX(50 + i);
        frames(1);
    }
    EXPECT_EQ(Counted::drawings, before);
    EXPECT_EQ(pixel(25, 5), 0xFFFFFFu);
    still->setX(30);
    EXPECT_EQ(pixel(25, 5), 0u);
}

TEST_F(StaticTreeTest, looksLikeATreeThatIsDrawnAnewWhateverHappensInIt) {
    frames(1);
    int drawings = 0;
    int keptDrawings = 0;
    const auto takePicture = [&](int& count) {
        const int before = Counted::drawings;
        auto picture = display->takePicture();
        count += Counted::drawings - before;
        return picture.pixels;
    };
    for (unsigned seed = 0; seed < 20; ++seed) {
        const auto root = display->stage().add<Sprite>();
        Changer changer(*root, seed);
        for (int i = 0; i < 40; ++i)
            changer.add(*root);
        frames(2); // The pictures arrive.
        for (int round = 0; round < 30; ++round) {
            display->takePicture();
            changer.change();
            const auto kept = takePicture(keptDrawings);
            DisplayObject::allChanged();
            ASSERT_EQ(kept, takePicture(drawings)) << "seed " << seed << ", change " << round;
        }
        root->removeFromParent(true);
    }
    EXPECT_LT(keptDrawings, drawings * 0.7) << "too little was kept to prove anything";
}

TEST_F(StaticTreeTest, theWindowShowsAllOfItThoughOnlyWhatChangedIsDrawn) {
    // What is in the window, not what would be if it were drawn now.
    const auto shown = [&] {
        Gpu::bindTarget(nullptr);
        auto picture = Gpu::readPixels(200, 100);
        for (size_t i = 3; i < picture.pixels.size(); i += 4)
            picture.pixels[i] = 255;
        return picture.pixels;
    };
    const auto root = display->stage().add<Sprite>();
    Changer changer(*root, 1);
    for (int i = 0; i < 40; ++i)
        changer.add(*root);
    for (int round = 0; round < 400; ++round) {
        for (int frame = 0; frame < 4; ++frame) {
            changer.change();
            frames(1);
        }
        const auto found = shown();
        ASSERT_EQ(found, display->takePicture().pixels) << "round " << round;
    }
    root->removeFromParent(true);

    // A stain that nobody knows of stays until something happens there.
    display->stage().add<Quad>(10, 10, 0xFF00);
    const auto far = display->stage().add<Quad>(10, 10, 0xFF00);
    far->setX(150);
    frames(2);
    const auto stain = [&] {
        Painter painter;
        painter.begin({.width = 200, .height = 100, .viewPort = {0, 0, 200, 100}, .area = {0, 0, 200, 100}});
        painter.addQuad(nullptr, create<Quad>(200, 100, 0xFF)->corners());
        painter.end();
    };
    const auto isStained = [&](int x) { return Gpu::readPixels(200, 100).at(x, 5)[2] == 0xFF; };
    stain();
    far->setX(160);
    frames(1);
    EXPECT_FALSE(isStained(155));
    EXPECT_TRUE(isStained(5));

    window->dispatchEventWith(platform::Window::RESIZE);
    frames(1);
    stain(); // Some drivers bring a new buffer only now.
    frames(1);
    EXPECT_FALSE(isStained(5));
}

TEST_F(StaticTreeTest, filtersWorkAgainOnlyForWhatTheyShow) {
    const auto outer = display->createRoot<Container>();
    const auto inner = outer->add<Container>();
    for (auto& object : {outer, inner})
        object->setFilter(std::make_shared<StillFilter>());
    frames(1);
    RenderTexture shown(10, 10), other(10, 10);
    inner->add<Counted>(20);
    inner->add<Image>(shown.texture());
    shown.draw(*create<Quad>(10, 10, 0xFF));
    EXPECT_EQ(pixel(5, 5), 0xFFu);

    const int before = Counted::drawings;
    other.draw(*create<Quad>(10, 10, 0xFF00));
    EXPECT_EQ(pixel(5, 5), 0xFFu);
    EXPECT_EQ(Counted::drawings, before);
    shown.draw(*create<Quad>(10, 10, 0xFF0000));
    EXPECT_EQ(pixel(5, 5), 0xFF0000u) << "through both";
}

TEST_F(StaticTreeTest, forgetsATextureThatItsViewHasLetGo) {
    // Shows a texture as long as somebody else has it, and does not say when it is gone.
    class Guest : public Quad {
    public:
        std::weak_ptr<TextureStorage> picture;
        void render(Painter& painter) override {
            if (const auto lent = picture.lock())
                painter.addQuad(lent.get(), corners());
        }

    protected:
        Guest() : Quad(10, 10) {}
    };
    const auto root = display->createRoot<Container>();
    root->add<Quad>(10, 10, 0xFF00);
    auto texture = Texture::fromColor(4, 4, 0xFF0000FF);
    root->add<Container>()->add<Guest>()->picture = texture->storage();
    frames(4);
    EXPECT_EQ(pixel(5, 5), 0xFFu);
    texture.reset();
    EXPECT_EQ(pixel(5, 5), 0xFF00u);
}

TEST_F(StaticTreeTest, anErrorInOneViewLeavesTheRestOfThePicture) {
    class Failing : public Sprite {
    public:
        void render(Painter& painter) override {
            painter.setMatrix(Matrix{0.9, 0.1, 0.1, 0.9, 0, 0});
            painter.pushClip({0, 0, 10, 10}); // Leans: a mask.
            painter.begin({.viewPort = {0, 0, 1, 1}, .area = {0, 0, 1, 1}});
            throw std::runtime_error("no such picture");
        }

    protected:
        Failing() = default;
    };
    const auto root = display->createRoot<Container>();
    root->add<Quad>(40, 40, 0xFF);
    const auto failing = root->add<Failing>();
    root->add<Quad>(40, 40, 0xFF00)->setX(40);
    frames(1);
    EXPECT_EQ(pixel(5, 5), 0xFFu);
    EXPECT_EQ(pixel(45, 5), 0xFF00u);
    failing->setFilter(std::make_shared<StillFilter>());
    EXPECT_EQ(pixel(45, 5), 0xFF00u);
    root->childAt(2)->setMask(create<Circle>(100, 0xFFFFFF));
    EXPECT_EQ(pixel(45, 5), 0xFF00u) << "no trace is left in the masks";
    root->childAt(0)->setMask(create<Failing>());
    EXPECT_EQ(pixel(45, 5), 0xFF00u) << "a mask that fails hides what it masks, and no more";
}

TEST_F(StaticTreeTest, aBatchShowsWhatWasAddedToIt) {
    const auto batch = display->createRoot<QuadBatch>();
    const auto image = create<Image>(Texture::fromColor(10, 10, 0xFF0000FF));
    const auto quad = create<Quad>(10, 10, 0xFF0000);
    quad->setX(20);
    batch->add(*quad);
    quad->setX(90);
    batch->add(*image, Matrix{2, 0, 0, 2, 40, 0});
    frames(2);
    EXPECT_EQ(pixel(25, 5), 0xFF0000u);
    EXPECT_EQ(pixel(55, 15), 0xFFu);
    EXPECT_EQ(pixel(95, 5), 0u);
    EXPECT_EQ(batch->bounds(nullptr), (Rectangle{20, 0, 40, 20}));
    batch->setColor(0xFF00);
    EXPECT_EQ(pixel(25, 5), 0xFF00u);
    EXPECT_EQ(pixel(55, 15), 0u) << "colours multiply";
    batch->clear();
    EXPECT_EQ(pixel(25, 5), 0u);
}
