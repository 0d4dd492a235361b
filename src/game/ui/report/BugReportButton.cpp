#include "game/ui/report/BugReportButton.h"

#include "display/Display.h"
#include "game/assets/GameTexturesManager.h"
#include "game/core/Core.h"
#include "game/dictionary/Texts.h"
#include "game/ui/tooltips/TextTooltip.h"
#include "toolkit/popup/PopupOrganizer.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

namespace game::ui {

using core::Core;
using core::UserState;
using display::TouchEvent;
using toolkit::PopupOrganizer;
using toolkit::StageSizeProcessor;
using toolkit::TooltipOrganizer;

void BugReportButton::initInstance() {
    Container::initInstance();
    const auto picture = add<display::Image>(
        assets::GameTexturesManager::getInstance().getTextureByDicKey("kayaka.beetle", {.isSaved = true}));
    picture->stretch(SIZE, SIZE);
    addEventListener(TouchEvent::TOUCH, {this, &BugReportButton::handleTouch});
    StageSizeProcessor::registerListener(this);
    handleStageResize(StageSizeProcessor::width(), StageSizeProcessor::height());
    Core::userState().addEventListener(UserState::CHANGE, {this, &BugReportButton::showUnlessInIntro});
    setVisible(false);
    showUnlessInIntro();
}

void BugReportButton::destroy() {
    StageSizeProcessor::unregisterListener(this);
    PopupOrganizer::clearIgnoredRect(_area);
    Container::destroy();
}

/// A new player has other things to learn first. Once it is there, it stays.
void BugReportButton::showUnlessInIntro() {
    if (!Core::userState().isInIntro())
        setVisible(true);
}

void BugReportButton::handleStageResize(int, int height) {
    setPosition(PADDING, height - PADDING - SIZE);
    PopupOrganizer::clearIgnoredRect(_area);
    _area = {x(), y(), SIZE, SIZE};
    PopupOrganizer::ignoreRectAtClosePopup(_area);
}

void BugReportButton::handleTouch(TouchEvent& event) {
    const auto* touch = event.touchOn(*this);
    const bool isHovering = touch && touch->phase == display::TouchPhase::HOVER;
    showTooltip(isHovering);
    if (touch && !isHovering)
        display::Display::current()->touches().cancel(); // What the game has below the button is not meant.
    if (!ReportStyle::isTap(event, *this) || !_window.expired())
        return;
    const auto window = platform::create<BugReportWindow>();
    _window = window;
    window->show();
}

void BugReportButton::showTooltip(bool isShown) {
    if (std::exchange(_isTooltipShown, isShown) == isShown)
        return;
    if (isShown)
        TooltipOrganizer::showForeignTooltip(
            {.factory = [] { return platform::create<TextTooltip>(); }, .data = getText("tooltip.kayako")}, _area);
    else
        TooltipOrganizer::hideCurrentTooltip();
}

} // namespace game::ui
