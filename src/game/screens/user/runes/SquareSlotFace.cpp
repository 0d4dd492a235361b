#include "game/screens/user/runes/SquareSlotFace.h"

namespace game::screens {

using ui::GameImage;

namespace {

constexpr double PICTURE_SIZE = 138;

} // namespace

void SquareSlotFace::createChildren() {
    SimpleGroup::createChildren();
    _bg = add<GameImage>("pet.slot_bg");
    _bg->center().onLayer(1);
    _stroke = add<GameImage>("pet.slot_stroke");
    _stroke->center().onLayer(3);
    _stroke->setVisible(false);
    _emptyIcon = add<GameImage>(_emptyIconKey);
    _emptyIcon->center().onLayer(4);
    _picture = add<ui::RecordImage>("", PICTURE_SIZE);
    _picture->center().onLayer(5);
}

void SquareSlotFace::initInstance() {
    SimpleGroup::initInstance();
    setSize(SIZE, SIZE);
}

void SquareSlotFace::showNothing() {
    _emptyIcon->setVisible(true);
    _picture->setVisible(false);
}

void SquareSlotFace::showPicture(const std::string& dicLink) {
    _emptyIcon->setVisible(false);
    _picture->setLink(dicLink);
}

} // namespace game::screens
