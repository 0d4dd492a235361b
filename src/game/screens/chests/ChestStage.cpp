#include "game/screens/chests/ChestStage.h"

#include "game/ui/GameImage.h"
#include "game/ui/background/Plate.h"

namespace game::screens {

using toolkit::Anchor;

namespace {

constexpr double SIZE = 450;
constexpr double LIGHT = 0.6;
constexpr double PEDESTAL_DEPTH = 66; // So far it reaches below.

} // namespace

void ChestStage::createChildren() {
    SimpleGroup::createChildren();
    ui::addLight(*this, LIGHT);
    add<ui::GameImage>("open_chest.pedestal")->place(Anchor::BOTTOM, {.bottom = -PEDESTAL_DEPTH});
    _chest = add<ui::ChestImage>();
    _chest->center();
    _chest->setChest(_item->artikulDic());
}

void ChestStage::initInstance() {
    SimpleGroup::initInstance();
    setSize(SIZE, SIZE);
}

} // namespace game::screens
