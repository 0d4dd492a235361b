#include "game/ui/windows/TextPopup.h"

#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/popup/PopupOrganizer.h"

namespace game::ui {

using display::FrameClock;
using toolkit::Anchor;
using toolkit::ScaleImage;

void TextPopup::createChildren() {
    LayoutPopupContainer::createChildren();
    const auto frame = mainGroup->add<ScaleImage>(textureOf("round_bg.big_dark"));
    frame->fill();
    frame->place(Anchor::CENTER, {-14, -14, -14, -14});
    const auto text = mainGroup->add<GameTextField>(TextFormat{BitmapTextFormats::GOTHAM_MEDIUM_GRADIENT, 40});
    text->place(Anchor::CENTER, {50, 50, 50, 50});
    text->setText(_text);
}

void TextPopup::handleReadyForOpen() {
    toolkit::PopupOrganizer::closeAllByClass<TextPopup>();
    LayoutPopupContainer::handleReadyForOpen();
    FrameClock::game().delayCall({this, &TextPopup::close}, 3);
}

} // namespace game::ui
