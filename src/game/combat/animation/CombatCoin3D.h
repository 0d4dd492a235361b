#pragma once

#include "display/Container3D.h"
#include "game/ui/text/GameTextField.h"
#include "game/ui/windows/GamePopupContainer.h"
#include "toolkit/component/TintImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

/// The toss that shows who moves first. It falls out of the sky, turns, comes to rest on one side and fades.
class CombatCoin3D : public ui::GamePopupContainer {
public:
    /// The first side is that of the player. The callback comes at the end, unless the coin was closed before.
    void playRotateToSide(bool toFirstSide, platform::Callback<void()> completeCallback = {});

    /// Radians about its upright axis. The side that is seen and the light on it follow.
    double rotationY() const;
    void setRotationY(double radians);

protected:
    CombatCoin3D();
    void initInstance() override;
    void createChildren() override;

private:
    void showCaption(bool isFirstSide);

    toolkit::TexturePtr _firstSide;
    toolkit::TexturePtr _secondSide;
    std::shared_ptr<display::Container3D> _space;
    std::shared_ptr<toolkit::TintImage> _side;
    std::shared_ptr<toolkit::SimpleGroup> _caption;
    std::shared_ptr<ui::GameTextField> _captionText;
};

} // namespace game::combat
