#include "game/ui/windows/RuneTextInfoWindow.h"

#include "game/ui/text/GameTextField.h"

namespace game::ui {

namespace {

constexpr double TEXT_WIDTH = 700;

constexpr TextFormat centred(TextFormat format) {
    format.align = "center";
    return format;
}

} // namespace

void RuneTextInfoWindow::createChildren() {
    FramedWindow::createChildren();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE, _key + ".title");
    column->add<GameTextField>(centred(BitmapTextFormats::MEDIUM_30_WHITE), _key + ".description")
        ->setWidth(TEXT_WIDTH);
}

} // namespace game::ui
