#include "game/screens/rating/MiniRatingsNotice.h"

#include "game/ui/GameImage.h"
#include "game/ui/background/Plate.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::screens {

using ui::BitmapTextFormats;

namespace {

constexpr double GAP = 20;
constexpr double CUP_SCALE = 0.65;

} // namespace

MiniRatingsNotice::MiniRatingsNotice() {
    setBackground("leagues.bg_image");
    header.needBackButton = false;
    header.needHeaderBg = false;
}

void MiniRatingsNotice::createChildren() {
    BaseScreen::createChildren();
    ui::addShade(*this);
    const auto column = add<toolkit::VerticalGroup>(GAP, toolkit::HorizontalAlign::CENTER);
    column->center();
    cup = column->add<ui::GameImage>("mini_ratings.cup");
    cup->setScale(CUP_SCALE);
    addContent(*column);
    column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_GRADIENT, "mini_ratings.touch_to_continue");

    const auto anywhere = add<toolkit::ButtonComponent>();
    anywhere->fill();
    anywhere->addEventListener(toolkit::ButtonComponent::TRIGGERED, {this, &MiniRatingsNotice::close});
}

} // namespace game::screens
