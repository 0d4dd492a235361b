#include "tests/toolkit/DeviceTest.h"
#include "toolkit/buttons/SelectableItem.h"
#include "toolkit/buttons/SimpleButton.h"

using namespace toolkit;

namespace {

class ButtonComponentTest : public tests::DeviceTest {
protected:
    std::string heard; ///< Sounds and events in their order.
    std::shared_ptr<SmartDisplayObjectContainer> view;

    void SetUp() override {
        ButtonComponent::maxDragDist = 30;
        ButtonComponent::defaultSoundKeyWhenDown = "down";
        ButtonComponent::defaultSoundKeyWhenDisabled = "locked";
        ButtonComponent::playSoundCallback = [this](const std::string& key) { heard += key + " "; };
        view = platform::create<SmartDisplayObjectContainer>();
        view->addEventListener(ButtonComponent::TRIGGERED, [this] { heard += "triggered "; });
        view->addEventListener(SelectableItem::SELECT,
            [this](platform::Event& event) { heard += *event.data<bool>() ? "selected " : "unselected "; });
        display->stage().addChild(view);
    }
    void TearDown() override {
        ButtonComponent::playSoundCallback = nullptr;
        DeviceTest::TearDown();
    }

    template <class Button>
    std::shared_ptr<Button> add() {
        auto button = view->add<Button>();
        button->setPosition(100, 100);
        button->setSize(200, 50);
        return button;
    }
    std::string takeHeard() { return std::exchange(heard, ""); }
};

} // namespace

TEST_F(ButtonComponentTest, triggersWhenTheFingerLiftsNotFarFromIt) {
    const auto button = add<ButtonComponent>();
    button->customSoundKeyWhenTriggered = "buy";
    tap(110, 110);
    EXPECT_EQ(takeHeard(), "down buy triggered ");

    press(110, 110);
    move(325, 110);
    release(325, 110);
    EXPECT_EQ(takeHeard(), "down buy triggered ") << "25 pixels beside it";

    press(110, 110);
    move(331, 110);
    release(331, 110);
    EXPECT_EQ(takeHeard(), "down ") << "31 pixels beside it";

    press(110, 110);
    move(400, 110);
    move(290, 110);
    release(290, 110);
    EXPECT_EQ(takeHeard(), "down down buy triggered ") << "the finger came back";
}

TEST_F(ButtonComponentTest, aFingerMayStrayAsFarFromOneOfAnySize) {
    const auto button = add<ButtonComponent>();
    view->setScale(1.5);   // As a duel is,
    button->setScale(0.6); // and in it a smaller one. It is seen from 150 to 330, 195.
    press(325, 190);
    move(327, 192);
    release(327, 192);
    EXPECT_EQ(takeHeard(), "down triggered ") << "no finger rests";
    for (const int beside : {25, 31}) {
        press(325, 190);
        move(330 + beside, 190);
        release(330 + beside, 190);
    }
    EXPECT_EQ(takeHeard(), "down triggered down ");
}

TEST_F(ButtonComponentTest, staysSilentWhileDisabledAndForgetsThePress) {
    const auto button = add<ButtonComponent>();
    press(110, 110);
    button->setEnabled(false);
    release(110, 110);
    EXPECT_EQ(takeHeard(), "down locked ");
    button->setEnabled(true);
    release(110, 110);
    EXPECT_EQ(takeHeard(), "");
    tap(110, 110);
    EXPECT_EQ(takeHeard(), "down triggered ");
}

TEST_F(ButtonComponentTest, selectsOnceOrTogglesEachTime) {
    const auto item = add<SelectableItem>();
    tap(110, 110);
    tap(110, 110);
    EXPECT_EQ(takeHeard(), "down selected locked ");
    item->toggle = true;
    tap(110, 110);
    tap(110, 110);
    EXPECT_EQ(takeHeard(), "down unselected down selected ");
}

TEST_F(ButtonComponentTest, staysHighlightedUnderAMouseAlone) {
    class Button : public ButtonComponent {
    public:
        using ButtonComponent::isOver;
    };
    const auto button = add<Button>();
    tap(110, 110);
    EXPECT_FALSE(button->isOver());
    for (const auto type : {platform::PointerEvent::DOWN, platform::PointerEvent::UP}) {
        platform::PointerEvent click(type, 55, 55);
        window->dispatchEvent(click);
    }
    run(0.05);
    EXPECT_TRUE(button->isOver());
}

TEST_F(ButtonComponentTest, showsAPictureForEachState) {
    auto& textures = TexturesManager::getInstance();
    class Button : public SimpleButton {
    public:
        const TexturePtr& shown() const { return picture->texture(); }
    };
    const auto button = view->add<Button>();
    const auto up = textures.getTextureFromColor(120, 40, 0xFF00FF00);
    const auto down = textures.getTextureFromColor(120, 40, 0xFF0000FF);
    button->setUpState(up);
    button->setDownState(down);
    EXPECT_EQ(button->width(), 120);
    press(10, 10);
    EXPECT_EQ(button->shown(), down);
    release(10, 10);
    EXPECT_EQ(button->shown(), up);
    button->setEnabled(false);
    EXPECT_EQ(button->alpha(), 0.3);
}

TEST_F(ButtonComponentTest, imagesHaveTheSizeTheyWereGivenTimesTheirScale) {
    auto& textures = TexturesManager::getInstance();
    const auto image = view->add<SmartImage>(textures.getTextureFromColor(100, 40, 0xFFFFFFFF));
    image->setWidth(50);
    EXPECT_EQ(image->width(), 50);
    image->setScale(2);
    EXPECT_EQ(image->width(), 100);
    EXPECT_EQ(image->height(), 80);
    image->setTexture(textures.getTextureFromColor(60, 60, 0xFFFFFFFF));
    EXPECT_EQ(image->width(), 100);
    EXPECT_EQ(image->height(), 120);
}
