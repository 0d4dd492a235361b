
#include "toolkit/component/groups/Group.h"

#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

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

} // namespace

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

TEST(Group, parentsHearOfAChildThatGrowsAfterANewAlignment) {
    const auto column = create<VerticalGroup>();
    const auto row = column->add<HorizontalGroup>();
    const auto child = box(*row, 10, 10);
    column->prerenderTree();
    row->setVAlign(VerticalAlign::CENTER); // Changes nothing outside.
    child->setHeight(30);
    column->prerenderTree();
    EXPECT_EQ(column->height(), 30);
}

TEST(Group, viewsMayComeAndGoWhenTheyLearnTheirSize) {
    class Shy : public SmartDisplayObjectContainer {
        void handleSizeUpdated() override {
            auto& group = *parent();
            dispose();
            for (int i = 0; i < 9; ++i)
                group.add<SmartDisplayObjectContainer>()->setWidth(20);
        }
    };
    const auto row = create<HorizontalGroup>();
    row->add<Shy>();
    box(*row, 10, 10);
    row->prerenderTree();
    EXPECT_EQ(row->childCount(), 10);
    row->childAt(0)->setWidth(30);
    row->prerenderTree();
    EXPECT_EQ(row->width(), 210);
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
