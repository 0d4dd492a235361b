#include "game/ui/offers/OfferTile.h"

namespace game::ui {

using toolkit::Anchor;
using toolkit::SimpleGroup;

namespace {

constexpr double TITLE_WIDTH = 400, TITLE_HEIGHT = 126;
constexpr double PRICE_MARGIN = 20;

} // namespace

void OfferTile::createChildren() {
    PlainButton::createChildren();
    const auto box = add<SimpleGroup>();
    box->setSize(WIDTH, HEIGHT);
    ground = box->add<SimpleGroup>();
    ground->fill();

    const auto head = box->add<SimpleGroup>();
    head->setSize(TITLE_WIDTH, TITLE_HEIGHT);
    head->place(Anchor::TOP);
    title = head->add<GameTextField>(titleFormat());
    title->setWidth(TITLE_WIDTH);
    title->center();

    marks = box->add<SimpleGroup>();
    marks->fill();
    priceButton = box->add<SmallGreenPriceButton>();
    priceButton->place(Anchor::BOTTOM, {.bottom = PRICE_MARGIN});
}

TextFormat OfferTile::titleFormat() {
    return BitmapTextFormats::MEDIUM_40_WHITE.centred();
}

std::shared_ptr<RecordImage> OfferTile::addPicture() {
    const auto picture = ground->add<RecordImage>();
    picture->setSize(WIDTH, HEIGHT);
    return picture;
}

} // namespace game::ui
