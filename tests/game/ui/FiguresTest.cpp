#include "corelib/StringUtil.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/AnimatedAvatarView.h"
#include "game/ui/WaitingScreen.h"
#include "proto/dictionary.pb.h"
#include "tests/game/animation/AnimationFixture.h"

using namespace game::ui;
using display::Rectangle;
using proto::main::dictionaryData::Avatar;

namespace {

class FiguresTest : public game::animation::AnimationFixture {
protected:
    static AnimatedAvatarView::AvatarPtr avatar(const std::string& animation, const std::string& picture) {
        const auto record = std::make_shared<Avatar>();
        record->set_animation(animation);
        record->set_full_picture(picture);
        return record;
    }
    AnimatedAvatarView::AvatarPtr animated = avatar(store("hero.zip", bones()), "");
    AnimatedAvatarView::AvatarPtr pictured = avatar("", store("hero.png", picture(100)));
};

const Rectangle ANIMATION_BOX{-280, -590, 560, 640};
const Rectangle PICTURE_BOX{-50, -510, 100, 100};

} // namespace

TEST_F(FiguresTest, avatarsAreReadyWhenTheLatestOneIsThere) {
    const auto view = root->add<AnimatedAvatarView>();
    EXPECT_FALSE(view->isReadyToShow());
    EXPECT_TRUE(view->localBounds().isEmpty());
    struct Case {
        std::vector<AnimatedAvatarView::AvatarPtr> avatars; ///< One right after the other.
        Rectangle bounds;
    };
    for (const auto& [avatars, bounds] :
        {Case{{pictured}, PICTURE_BOX}, Case{{animated}, ANIMATION_BOX}, Case{{pictured, animated}, ANIMATION_BOX},
            Case{{animated, pictured}, PICTURE_BOX}, Case{{animated, pictured, animated}, ANIMATION_BOX},
            Case{{avatar(linkTo("absent.zip"), pictured->full_picture())}, PICTURE_BOX}}) {
        for (const auto& next : avatars)
            view->setAvatar(next);
        settle();
        EXPECT_TRUE(view->isReadyToShow());
        EXPECT_EQ(view->localBounds(), bounds);
        EXPECT_EQ(view->childCount(), 1);
    }
    view->setAvatar(animated);
    view->removeFromParent(true);
    settle();
}

TEST_F(FiguresTest, avatarsRestAgainAfterEachReaction) {
    const auto view = root->add<AnimatedAvatarView>();
    view->setPosition(40, 50);
    view->playAnimationState("cast");
    view->setAvatar(animated);
    settle();
    frames(20);
    const auto isAt = [&](int x) { return pixel(x, 50) == 0xFFFFFF; };
    EXPECT_TRUE(isAt(90)) << "It sways to the right.";
    view->playAnimationState("cast");
    frames(15);
    EXPECT_TRUE(isAt(40));
    view->playAnimationState("nap");
    frames(15 + 30);
    EXPECT_TRUE(isAt(90));
}

TEST_F(FiguresTest, theWaitingScreenTakesTouchesWhileItIsShown) {
    proto::main::DictionaryData data;
    auto& parameter = *data.add_parameters(); // No dictionary is accepted without it.
    parameter.set_pname("auth.nick_regexp");
    parameter.set_pvalue("^[a-z]{3,16}$");
    auto& record = *data.add_animations();
    record.set_name("waiting_screen");
    auto throbber = bones();
    for (const auto& [state, its] :
        {std::pair("idle", WaitingScreen::STATE_IDLE), std::pair("cast", WaitingScreen::STATE_FINISH)})
        throbber[0].bytes = corelib::StringUtil::replaceAll(throbber[0].bytes, state, its);
    record.set_animation(store("throbber.zip", throbber));
    const auto reading = proto::Dictionary::read(platform::deflateZlib(data.SerializePartialAsString()));
    game::dictionary::DictionariesManager::getInstance().setDictionary(reading.dictionary, "en");

    const auto screen = root->add<WaitingScreen>();
    EXPECT_FALSE(root->hitTest({10, 10}, true));
    screen->show();
    EXPECT_EQ(root->hitTest({10, 10}, true), screen.get());
    settle();
    EXPECT_EQ(screen->childCount(), 0) << "of a short wait nothing is seen";
    EXPECT_TRUE(loop.turnUntil([&] { return frames(1), screen->childCount() == 1; }));

    screen->hide();
    EXPECT_FALSE(root->hitTest({10, 10}, true));
    screen->show(); // Before it has vanished.
    frames(120);
    EXPECT_EQ(screen->childCount(), 1);
    screen->hide();
    frames(120);
    EXPECT_EQ(screen->childCount(), 0);
    screen->removeFromParent(true);
}
