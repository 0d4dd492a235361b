#include "tests/toolkit/DeviceTest.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

using namespace toolkit;
using platform::create;

namespace {

/// Lets pictures arrive when the test says so.
class Gallery : public TexturesManager {
public:
    TexturePtr order(const std::string& id) { return store(id, Texture::empty(20, 10), false, false); }
    void deliver(const TexturePtr& texture) { setReady(texture); }
};

class TexturesTest : public tests::DeviceTest {
protected:
    std::shared_ptr<Gallery> gallery = create<Gallery>();
    std::string log;

    void SetUp() override { TexturesManager::setInstance(gallery); }
    void TearDown() override {
        TexturesManager::setInstance(nullptr);
        DeviceTest::TearDown();
    }
    void await(const TexturePtr& texture, char name) {
        gallery->addReadyCallback(texture, {[this, name] { log += name; }});
    }
};

} // namespace

TEST_F(TexturesTest, liveAsLongAsSomebodyHoldsThem) {
    auto first = gallery->getTextureFromColor(30, 30, 0xFFFF0000);
    auto second = gallery->getTextureFromColor(30, 30, 0xFFFF0000);
    EXPECT_EQ(first, second);
    EXPECT_NE(first, gallery->getTextureFromColor(30, 30, 0xFFFF0001));
    const std::weak_ptr watched = first;
    first.reset();
    EXPECT_FALSE(watched.expired());
    second.reset();
    EXPECT_TRUE(watched.expired());

    const std::weak_ptr saved = gallery->getTextureFromColor(30, 30, 0xFFFF0000, true);
    gallery->getTextureFromColor(30, 30, 0xFFFF0000);
    EXPECT_FALSE(saved.expired()) << "who asks without saving does not take the promise back";
    EXPECT_EQ(gallery->statistics().size(), 1u);
}

TEST_F(TexturesTest, tellWithTheNextFrameThatThePictureIsIn) {
    const auto texture = gallery->order("emblem");
    await(texture, 'a');
    await(texture, 'b');
    run(0.1);
    EXPECT_EQ(log, "");
    EXPECT_FALSE(gallery->isReady(texture));
    gallery->deliver(texture);
    await(texture, 'c');
    EXPECT_EQ(log, "");
    run(0.1);
    EXPECT_EQ(log, "cba");
    await(Texture::fromColor(2, 2, 0), 'x');
    EXPECT_EQ(log, "cbax") << "not from here: there is nothing to wait for";

    auto dropped = gallery->order("card");
    await(dropped, 'd');
    gallery->deliver(dropped);
    dropped.reset();
    run(0.1);
    EXPECT_EQ(log, "cbax");
}

TEST_F(TexturesTest, imagesAreReadyWithTheirLatestPicture) {
    const auto first = gallery->order("first"), second = gallery->order("second");
    const auto screen = create<SmartDisplayObjectContainer>();
    screen->addEventListener(IDisplayObject::EVENT_READY, [&] { log += "+"; });
    screen->addEventListener(IDisplayObject::EVENT_NOT_READY, [&] { log += "-"; });
    const auto image = screen->add<SmartImage>(first);
    image->setTexture(second);
    gallery->deliver(first);
    run(0.1);
    EXPECT_EQ(log, "-") << "it waits for the second one by now";
    gallery->deliver(second);
    run(0.1);
    EXPECT_EQ(log, "-+");
}
