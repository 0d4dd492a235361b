#include "game/screens/rating/ChaosUserView.h"

#include "game/screens/rating/ChaosUsersList.h"
#include "game/screens/rating/LadderLayers.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

using toolkit::Anchor;
using ui::BitmapTextFormats;
using Layers = LadderLayers;
using Sizes = LadderSizes;

namespace {

constexpr double TEXT_DISTANCE = 45; // From the ladder's line.
constexpr double NICK_WIDTH = 700;
constexpr double PLATE_MARGIN = 50;
constexpr double PLATE_HEIGHT = 66;

} // namespace

void ChaosUserView::createChildren() {
    SimpleGroup::createChildren();
    const auto& format = _isPlayer ? BitmapTextFormats::MEDIUM_36_WHITE : BitmapTextFormats::MEDIUM_30_WHITE;
    const int textLayer = _isPlayer ? Layers::PLAYER_ROW_TEXTS : Layers::MARKS;
    const auto place = add<ui::GameTextField>(format);
    place->setText(std::to_string(_user.position()));
    place->place(Anchor::RIGHT, {.right = Sizes::CENTER + TEXT_DISTANCE}).onLayer(textLayer);

    add<ui::GameImage>("leagues.icon_place")->center().onLayer(_isPlayer ? textLayer + 1 : Layers::PROGRESS);

    const auto nick = add<ui::AutoFitTextField>(NICK_WIDTH, format);
    nick->setText(_user.nick());
    nick->place(Anchor::LEFT, {.left = Sizes::CENTER + TEXT_DISTANCE}).onLayer(textLayer);

    if (_isPlayer) {
        addPlate(place->width(), nick->width());
    } else {
        place->setColor(0x7AD0F6);
        nick->setColor(0x7AD0F6);
    }
}

void ChaosUserView::addPlate(double placeWidth, double nickWidth) {
    const auto plate = add<toolkit::ScaleImage>(ui::textureOf("rating.user_rating_bg"));
    const double left = placeWidth + TEXT_DISTANCE + PLATE_MARGIN;
    plate->setWidth(left + TEXT_DISTANCE + nickWidth + PLATE_MARGIN);
    plate->setHeight(PLATE_HEIGHT);
    plate->place(Anchor::LEFT, {.left = Sizes::CENTER - left}).onLayer(Layers::PLAYER_ROW);
}

void ChaosUserView::initInstance() {
    SimpleGroup::initInstance();
    setSize(Sizes::WIDTH, ChaosUsersList::ITEM_HEIGHT);
}

} // namespace game::screens
