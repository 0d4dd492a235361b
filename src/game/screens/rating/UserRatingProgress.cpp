#include "game/screens/rating/UserRatingProgress.h"

#include "game/screens/rating/LadderLayers.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/VScale3Bar.h"

namespace game::screens {

using toolkit::Anchor;
using Layers = LadderLayers;
using Sizes = LadderSizes;

namespace {

constexpr double PLATE_WIDTH = 190, PLATE_HEIGHT = 84;
constexpr double MARKER_HEIGHT = 90;

} // namespace

void UserRatingProgress::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::VScale3Bar>(ui::textureOf("rating.user_progress_line"))
        ->fillHeight()
        .place(Anchor::BOTTOM)
        .onLayer(Layers::PROGRESS);

    const auto plate = add<toolkit::SimpleGroup>();
    plate->setSize(PLATE_WIDTH, PLATE_HEIGHT);
    plate->place(Anchor::TOP_RIGHT, {.right = Sizes::CENTER + 25, .top = -PLATE_HEIGHT / 2});
    plate->add<toolkit::ScaleImage>(ui::textureOf("rating.user_rating_bg"))->fill().onLayer(Layers::PLAYER);
    _rating = plate->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_46_WHITE);
    _rating->center().onLayer(Layers::NUMBERS);

    add<ui::GameImage>("leagues.player_marker")
        ->place(Anchor::TOP, {.top = -MARKER_HEIGHT / 2})
        .onLayer(Layers::PLAYER);
}

void UserRatingProgress::initInstance() {
    SimpleGroup::initInstance();
    setSize(Sizes::WIDTH, 0);
}

} // namespace game::screens
