#include "toolkit/component/groups/Group.h"

#include <gtest/gtest.h>

using namespace toolkit;
using platform::create;

namespace {

std::shared_ptr<SmartDisplayObjectContainer> box(Group& group, double width, double height) {
    auto child = group.add<SmartDisplayObjectContainer>();
    if (width > 0)
        child->setWidth(width);
    else
        child->setWidthType(SizeType::FILL);
    if (height > 0)
        child->setHeight(height);
    else
        child->setHeightType(SizeType::FILL);
    return child;
}

std::string places(const Group& group) {
    std::string text;
    for (const auto& child : group.children()) {
        char place[80];
        std::snprintf(place, sizeof place, "%g,%g %gx%g; ", child->x(), child->y(), child->width(), child->height());
        text += place;
    }
    return text;
}

} // namespace

TEST(HorizontalGroup, sharesWhatTheOthersLeave) {
    const auto row = create<HorizontalGroup>();
    row->setGap(10);
    row->setSize(400, 50);
    box(*row, 100, 20);
    box(*row, 0, 20);
    box(*row, 50, 0);
    row->updateSize();
    EXPECT_EQ(places(*row), "0,0 100x20; 110,0 230x20; 350,0 50x50; ");
}

TEST(HorizontalGroup, cutsPlacesToWholePixelsButNotTheSum) {
    const auto row = create<HorizontalGroup>();
    row->setSize(301, 10);
    box(*row, 0, 10);
    box(*row, 0, 10);
    row->updateSize();
    EXPECT_EQ(places(*row), "0,0 150.5x10; 150,0 150.5x10; ");

    const auto narrow = create<HorizontalGroup>();
    narrow->setSize(100, 10);
    narrow->setHAlign(HorizontalAlign::CENTER);
    narrow->setPixelPerfect(false);
    box(*narrow, 105, 10);
    narrow->updateSize();
    EXPECT_EQ(places(*narrow), "-2,0 105x10; ");
}

TEST(Group, wrapsItsContentWithPaddingAndMargins) {
    const auto row = create<HorizontalGroup>();
    row->padding().setTo(10, 20, 3, 4);
    row->updateSize();
    EXPECT_EQ(row->width(), 30);
    EXPECT_EQ(row->height(), 7);

    const auto child = box(*row, 50, 20);
    child->margin().setTo(5, 6, 7, 8);
    box(*row, 9, 9)->setVisible(false);
    row->updateSize();
    EXPECT_EQ(row->width(), 91);
    EXPECT_EQ(row->height(), 42);
    EXPECT_EQ(child->x(), 15);
    EXPECT_EQ(child->y(), 10);
    row->setIgnoreInvisible(false);
    row->updateSize();
    EXPECT_EQ(row->width(), 100);
}

TEST(Group, laysOutOnceAFrameAndTellsTheParentsWhoCare) {
    const auto column = create<VerticalGroup>();
    const auto fixed = column->add<SimpleGroup>();
    fixed->setSize(100, 30);
    const auto wrapping = column->add<SimpleGroup>();
    const auto deep = box(*wrapping, 10, 10);
    const auto inFixed = box(*fixed, 10, 10);
    column->prerenderTree();
    EXPECT_EQ(column->height(), 40);

    int changes = 0;
    column->addEventListener(IDisplayObject::SIZE_CHANGED, [&] { ++changes; });
    inFixed->setWidth(20);
    EXPECT_EQ(changes, 0) << "a group of fixed size keeps it to itself";
    deep->setHeight(25);
    deep->setHeight(26);
    EXPECT_EQ(changes, 1);
    column->prerenderTree();
    EXPECT_EQ(column->height(), 56);
    EXPECT_EQ(wrapping->y(), 30);
}

TEST(SimpleGroup, putsEachChildWhereItsGravitySays) {
    const auto group = create<SimpleGroup>();
    group->setSize(101, 100);
    box(*group, 50, 10)->center();
    const auto corner = box(*group, 20, 10);
    corner->setHorizontalGravity(HorizontalAlign::RIGHT);
    corner->setVerticalGravity(VerticalAlign::BOTTOM);
    corner->margin().setTo(0, 5, 0, 5);
    box(*group, 0, 0)->margin().setTo(3.7, 1, 2, 2);
    group->updateSize();
    EXPECT_EQ(places(*group), "25,45 50x10; 76,85 20x10; 3,2 96.3x96; ");
}

TEST(SmartDisplayObjectContainer, isReadyWhenAllBelowItAre) {
    class Waiting : public SmartDisplayObjectContainer {
    public:
        void arrive(bool isReady) { setContentReady(isReady); }
    };
    const auto top = create<SmartDisplayObjectContainer>();
    const auto middle = top->add<SimpleGroup>();
    std::string told;
    top->addEventListener(IDisplayObject::EVENT_READY, [&] { told += "+"; });
    top->addEventListener(IDisplayObject::EVENT_NOT_READY, [&] { told += "-"; });

    const auto first = create<Waiting>();
    const auto second = create<Waiting>();
    first->arrive(false);
    second->arrive(false);
    middle->addChild(first);
    middle->addChild(second);
    EXPECT_EQ(told, "-");
    EXPECT_EQ(top->getNotReadyChildrenForLogging(), "SmartDisplayObjectContainer > SimpleGroup > Waiting,\n"
                                                    "SmartDisplayObjectContainer > SimpleGroup > Waiting");
    first->arrive(true);
    EXPECT_EQ(told, "-");
    second->dispose();
    EXPECT_EQ(told, "-+");
    EXPECT_TRUE(top->isReadyToShow());
}
