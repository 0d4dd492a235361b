#include "display/TextField.h"
#include "game/combat/animation/CombatPoints.h"
#include "game/combat/model/CombatMessageData.h"
#include "game/combat/speech/SpeechBubbleContainer.h"
#include "tests/toolkit/DeviceTest.h"

namespace tests {

using namespace game::combat;

class SpeechTest : public DeviceTest {
protected:
    SpeechTest() {
        CombatPoints::setPointByName("lc", {20, 400});
        CombatPoints::setPointByName("rc", {900, 400});
        layer->setScale(1.4);
        layer->setPosition(160, 0);
    }

    void say(const std::string& text, int milliseconds, const char* target = "lc") {
        CombatMessageData message{.time = milliseconds, .target = target};
        if (!text.empty())
            message.content.elements.push_back({.key = text});
        layer->add(std::make_shared<const CombatMessageData>(message));
    }
    std::string shown() const {
        std::string texts;
        for (const auto& bubble : layer->children())
            texts += textIn(static_cast<const display::Container&>(*bubble)) + " ";
        return texts;
    }

    std::shared_ptr<SpeechBubbleContainer> layer = display->stage().add<SpeechBubbleContainer>();

private:
    static std::string textIn(const display::Container& container) {
        std::string text;
        for (const auto& child : container.children())
            if (const auto* field = dynamic_cast<const display::TextField*>(child.get()))
                text += field->text();
            else if (const auto* inner = dynamic_cast<const display::Container*>(child.get()))
                text += textIn(*inner);
        return text;
    }
};

TEST_F(SpeechTest, everybodyFinishesBeforeHeGoesOn) {
    say("one", 1000);
    say("two", 1000);
    say("other", 1000, "rc");
    EXPECT_EQ(shown(), "one other ");
    run(1.6);
    EXPECT_EQ(shown(), "one other ");
    run(0.3);
    EXPECT_EQ(shown(), "two ");
    run(2);
    EXPECT_EQ(shown(), "");
}

TEST_F(SpeechTest, whatHasNoEndWaitsForTheNextWord) {
    say("always", 0);
    run(60);
    EXPECT_EQ(shown(), "always ");
    say("next", 0);
    run(0.4);
    EXPECT_EQ(shown(), "next ");
    say("", 0);
    run(0.4);
    EXPECT_EQ(shown(), "");
}

TEST_F(SpeechTest, nothingIsSaidBeyondTheEdge) {
    CombatPoints::setPointByName("lc", {-100, 400});
    say("at the very edge", 1000);
    EXPECT_NEAR(layer->childAt(0)->localToGlobal({0, 0}).x, 0, 0.5);
}

} // namespace tests
