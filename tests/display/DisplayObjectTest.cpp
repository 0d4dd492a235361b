#include "display/Container.h"
#include "display/Image.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace display;
using platform::create;

TEST(DisplayObjectTest, turnsExactlyByQuartersAndAsTheLibraryDoesBetweenThem) {
    const auto object = create<Container>();
    for (int quarter = -9; quarter <= 9; ++quarter) {
        object->setRotation(quarter * std::numbers::pi / 2);
        const Matrix m = object->matrix();
        EXPECT_TRUE(quarter % 2 ? m.a == 0 && m.d == 0 : m.b == 0 && m.c == 0) << quarter;
    }
    for (double angle = -20; angle < 20; angle += 0.0137) {
        object->setRotation(angle);
        EXPECT_NEAR(object->matrix().a, std::cos(angle), 1e-11);
        EXPECT_NEAR(object->matrix().b, std::sin(angle), 1e-11);
    }
}

TEST(DisplayObjectTest, placesLeadUpAndDownTheTree) {
    const auto root = create<Container>();
    const auto left = root->add<Container>();
    left->setPosition(100, 50);
    left->setScale(2);
    const auto right = root->add<Container>();
    right->setPosition(10, 0);
    right->setRotation(std::numbers::pi / 2);
    const auto quad = left->add<Quad>(20, 10);
    quad->setPivotX(20);
    quad->setScaleX(-1); // Mirrored about its right edge.

    EXPECT_EQ(quad->bounds(quad.get()), (Rectangle{0, 0, 20, 10}));
    EXPECT_EQ(quad->bounds(left.get()), (Rectangle{0, 0, 20, 10}));
    EXPECT_EQ(left->bounds(root.get()), (Rectangle{100, 50, 40, 20}));
    EXPECT_EQ(quad->localToGlobal({20, 5}), (Point{100, 60}));
    EXPECT_EQ(quad->globalToLocal({100, 60}), (Point{20, 5}));
    EXPECT_EQ(left->bounds(right.get()), (Rectangle{50, -130, 20, 40})) << "over the root and down again";
    EXPECT_EQ(right->bounds(root.get()), (Rectangle{10, 0, 0, 0})) << "an empty container is a point";

    left->setWidth(10);
    EXPECT_EQ(left->scaleX(), 0.5);
    const Matrix before = quad->matrix();
    quad->setMatrix(before);
    EXPECT_EQ(quad->bounds(left.get()), (Rectangle{0, 0, 20, 10}));
}

TEST(DisplayObjectTest, keepsItsChildrenInOrderWhateverTheyDoMeanwhile) {
    const auto first = create<Container>();
    const auto second = create<Container>();
    std::string order;
    const auto name = [&](const char* text) {
        const auto child = first->add<Container>();
        child->setName(text);
        return child;
    };
    const auto a = name("a"), b = name("b"), c = name("c");
    const auto children = [&](const Container& container) {
        std::string names;
        for (const auto& child : container.children())
            names += child->name();
        return names;
    };
    first->setChildIndex(*a, 2);
    EXPECT_EQ(children(*first), "bca");
    first->addChildAt(a, 0);
    EXPECT_EQ(children(*first), "abc") << "one of ours only moves";
    second->addChild(b);
    EXPECT_EQ(children(*first) + "|" + children(*second), "ac|b") << "it leaves its former parent, alive";
    EXPECT_FALSE(b->isDisposed());
    EXPECT_THROW(b->addChild(second), std::exception) << "nobody stands in himself";

    c->addEventListener(DisplayObject::ADDED, [&] { c->removeFromParent(); });
    second->addChild(c);
    EXPECT_EQ(children(*second), "b") << "a listener has the last word";
    first->dispose();
    first->dispose();
    EXPECT_TRUE(a->isDisposed());
    EXPECT_EQ(a->parent(), nullptr);
    EXPECT_FALSE(b->isDisposed());
}
