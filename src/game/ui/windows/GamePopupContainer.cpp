#include "game/ui/windows/GamePopupContainer.h"

#include "display/Tween.h"
#include "game/core/Core.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/popup/PopupOrganizer.h"

namespace game::ui {

using display::FrameClock;
using toolkit::Anchor;
using toolkit::ScaleImage;
using toolkit::SimpleGroup;

void GamePopupContainer::handleNotReadyForOpen() {
    PopupContainer::handleNotReadyForOpen();
    _inputLock = core::Core::game().inputLocks().lock(_needShowWaitingScreenWhenNotReady);
}

void GamePopupContainer::handleReadyForOpen() {
    PopupContainer::handleReadyForOpen();
    _inputLock.release();
}

void GamePopupContainer::handleClose() {
    PopupContainer::handleClose();
    std::exchange(closeHandler, nullptr)();
}

void GamePopupContainer::destroy() {
    _inputLock.release();
    PopupContainer::destroy();
}

// --- One group ---

void LayoutPopupContainer::createChildren() {
    GamePopupContainer::createChildren();
    _mainGroup = add<SimpleGroup>();
}

void LayoutPopupContainer::handleReadyForOpen() {
    updateSize(); // It is centred by its size.
    GamePopupContainer::handleReadyForOpen();
}

void LayoutPopupContainer::handleSizeUpdated() {
    GamePopupContainer::handleSizeUpdated();
    updateContentRect();
}

void LayoutPopupContainer::updateContentRect() {
    const auto& padding = _mainGroup->padding();
    _contentRect = display::Rectangle{padding.left(), padding.top(), _mainGroup->width() - padding.horizontal(),
                                      _mainGroup->height() - padding.vertical()};
}

// --- The framed panel ---

void AnimatedWindowContainer::createChildren() {
    FreezableContainer::createChildren();
    _mainGroup = platform::create<SimpleGroup>();
    const auto frame = _mainGroup->add<ScaleImage>(textureOf("container.bg"));
    frame->fill();
    _closeButton = _mainGroup->add<CloseButton>();
    _closeButton->place(Anchor::TOP_RIGHT, {.right = 20, .top = 20});
    _closeButton->addEventListener(CloseButton::TRIGGERED, {this, [this](platform::Event& event) {
                                                                event.stopPropagation();
                                                                dispatchEventWith(CLOSE);
                                                            }});
    setContentObject(_mainGroup);
}

void AnimatedWindowContainer::show() {
    freeze();
    setAlpha(0);
    setFrozenContentScale(0.7);
    FrameClock::application()
        .tween(this, 0.6, display::TransitionFunctions::easeOut)
        .fadeTo(1)
        .animate(&AnimatedWindowContainer::frozenContentScale, &AnimatedWindowContainer::setFrozenContentScale, 1)
        .onComplete({this, &AnimatedWindowContainer::unfreeze});
}

// --- A short message ---

void TextPopup::createChildren() {
    LayoutPopupContainer::createChildren();
    const auto frame = _mainGroup->add<ScaleImage>(textureOf("round_bg.big_dark"));
    frame->fill();
    frame->place(Anchor::CENTER, {-14, -14, -14, -14});
    const auto text = _mainGroup->add<GameTextField>(TextFormat{BitmapTextFormats::GOTHAM_MEDIUM_GRADIENT, 40});
    text->place(Anchor::CENTER, {50, 50, 50, 50});
    text->setText(_text);
}

void TextPopup::open() {
    toolkit::PopupOrganizer::closeAllByClass<TextPopup>();
    LayoutPopupContainer::open();
    FrameClock::game().delayCall({this, &TextPopup::close}, 3);
}

} // namespace game::ui
