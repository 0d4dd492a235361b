#pragma once

#include "game/navigation/ScreenParams.h"
#include "game/screens/user/runes/SkinsAvatarsList.h"
#include "game/screens/user/runes/WearScreen.h"
#include "game/ui/AnimatedAvatarView.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "game/ui/text/BottomTextPanel.h"

namespace game::screens {

/// The looks of all avatars: those that the player has he can put on, some of the others he can buy.
class SkinsScreen : public WearScreen {
public:
    static constexpr const char* NAME = ScreenNames::SKINS;

    /// With a look (`SkinsScreenParams`), or with none: then it is the one that the player wears.
    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void prepareForShow() override;

protected:
    SkinsScreen();
    void createChildren() override;
    void completeHide() override;

private:
    void present();
    void select(const ui::AnimatedAvatarView::AvatarPtr& skin);
    /// What the player may do with it has changed, or it is another one.
    void update();
    std::string describe() const;
    void equip();
    void buy();

    ui::AnimatedAvatarView::AvatarPtr _skin;
    std::shared_ptr<ui::AnimatedAvatarView> _figure;
    std::shared_ptr<ui::SmallGreenTextButton> _equipButton;
    std::shared_ptr<ui::SmallGreenTextButton> _buyButton;
    std::shared_ptr<SkinsAvatarsList> _avatars;
    std::shared_ptr<ui::BottomTextPanel> _description;
};

} // namespace game::screens
