#include "game/screens/tournament/PlaceView.h"

#include "game/ui/GameImage.h"

namespace game::screens {

using toolkit::Anchor;
using ui::BitmapTextFormats;

namespace {

constexpr double MARGIN = 50;
constexpr double NICK_LEFT = 150, NICK_WIDTH = 380;
constexpr double ICON_RIGHT = 160;

} // namespace

void PlaceView::createChildren() {
    SimpleGroup::createChildren();
    _background = add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"));
    _background->fill().onLayer(1);
    _place = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);
    _place->place(Anchor::LEFT, {.left = MARGIN}).onLayer(3);
    _nick = add<ui::AutoFitTextField>(NICK_WIDTH, BitmapTextFormats::MEDIUM_36_WHITE);
    _nick->place(Anchor::LEFT, {.left = NICK_LEFT}).onLayer(3);
    add<ui::GameImage>(_scoreIconKey)->place(Anchor::RIGHT, {.right = ICON_RIGHT}).onLayer(2);
    _score = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);
    _score->place(Anchor::RIGHT, {.right = MARGIN}).onLayer(3);
}

void PlaceView::initInstance() {
    SimpleGroup::initInstance();
    setSize(WIDTH, HEIGHT);
}

void PlaceView::show(const Entry& entry) {
    _place->setText(entry.place);
    _nick->setText(entry.nick);
    _score->setText(std::to_string(entry.score));
    if (std::exchange(_isPlayer, entry.isPlayer) != entry.isPlayer)
        _background->setTexture(ui::textureOf(entry.isPlayer ? "round_bg.big_gold" : "round_bg.big"));
}

} // namespace game::screens
