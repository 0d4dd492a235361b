#include "platform/Events.h"

#include "platform/Error.h"
#include "platform/Guard.h"

#include <gtest/gtest.h>

using namespace platform;

namespace {

class Tree : public EventDispatcher {
public:
    Tree* parent = nullptr;

protected:
    EventDispatcher* eventParent() const override { return parent; }
};

class Ear : public Object {
public:
    std::string heard;
    std::function<void()> act;

    void hear(Event& event) {
        heard += event.type();
        if (act)
            act();
    }
    void hearNothing() { heard += "!"; }
};

} // namespace

TEST(Callback, isEqualByOwnerAndMethodAndSilentAfterTheOwnersEnd) {
    const auto ear = create<Ear>();
    const auto other = create<Ear>();
    const EventHandler handler(ear.get(), &Ear::hear);
    EXPECT_EQ(handler, EventHandler(ear.get(), &Ear::hear));
    EXPECT_FALSE(handler == EventHandler(other.get(), &Ear::hear));
    EXPECT_FALSE(handler == EventHandler(ear.get(), &Ear::hearNothing));

    Event event("x");
    handler(event);
    ear->dispose();
    handler(event);
    EXPECT_EQ(ear->heard, "x");
    EXPECT_FALSE(handler.isAlive());
}

TEST(EventDispatcher, runsByPriorityOnceEachAndSkipsWhatWasRemovedMeanwhile) {
    const auto sender = create<Tree>();
    std::string order;
    const EventHandler last([&] { order += "c"; });
    sender->addEventListener("go", [&] {
        order += "b";
        sender->removeEventListener("go", last);
    });
    sender->addEventListener("go", last);
    sender->addEventListener("go", last);
    sender->addEventListener(
        "go",
        [&] {
            order += "a";
            throw Error("broken listener");
        },
        10);

    std::string reported;
    Guard::setReporter([&](const EscapedError& error) { reported += error.message; });
    sender->dispatchEventWith("go");
    Guard::setReporter(nullptr);
    EXPECT_EQ(order, "ab");
    EXPECT_EQ(reported, "broken listener");
}

TEST(EventDispatcher, bubblesAlongTheRoadThatStoodAtTheStart) {
    const auto root = create<Tree>();
    const auto middle = create<Tree>();
    auto leaf = create<Tree>();
    leaf->parent = middle.get();
    middle->parent = root.get();
    const auto ear = create<Ear>();
    root->addEventListener("tap", {ear.get(), &Ear::hear});
    middle->addEventListener("tap", {ear.get(), &Ear::hear});
    leaf->addEventListener("tap", [&] {
        middle->parent = nullptr;
        leaf->dispose();
        leaf.reset();
    });

    auto* sender = leaf.get();
    sender->dispatchEventWith("tap", true);
    EXPECT_EQ(ear->heard, "taptap");

    ear->act = [&] { middle->parent = root.get(); };
    middle->addEventListener("stop", [](Event& event) { event.stopPropagation(); });
    root->addEventListener("stop", {ear.get(), &Ear::hear});
    middle->parent = root.get();
    middle->dispatchEventWith("stop", true);
    EXPECT_EQ(ear->heard, "taptap");
}
