#include "game/ui/windows/RuneTextInfoWindow.h"

#include "game/ui/text/GameTextField.h"

namespace game::ui {

namespace {

constexpr double TEXT_WIDTH = 700;

} // namespace

void RuneTextInfoWindow::createChildren() {
    FramedWindow::createChildren();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE, _key + ".title");
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE.centred(), _key + ".description")
        ->setWidth(TEXT_WIDTH);
}

} // namespace game::ui
