#include "game/screens/rating/MiniRatingsNotice.h"

#include "game/screens/rating/MiniRatings.h"
#include "game/ui/background/Plate.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::screens {

using ui::BitmapTextFormats;

namespace {

constexpr double GAP = 20;
constexpr double CUP_SIZE = 280;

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
    cup = MiniRatings::addCup(*column, CUP_SIZE);
    addContent(*column);
    column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_GRADIENT, "mini_ratings.touch_to_continue");

    const auto anywhere = add<toolkit::ButtonComponent>();
    anywhere->fill();
    anywhere->addEventListener(toolkit::ButtonComponent::TRIGGERED, {this, &MiniRatingsNotice::close});
}

} // namespace game::screens
