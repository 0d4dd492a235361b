#pragma once

#include "display/Image.h"
#include "game/ui/report/BugReportWindow.h"

namespace game::ui {

/// A beetle in the corner, above everything that the game shows: it opens the bug report, also when the game hangs.
class BugReportButton : public display::Container, public toolkit::IStageResizeListener {
public:
    static constexpr double SIZE = 44;
    static constexpr double PADDING = 5;

    void handleStageResize(int width, int height) override;

protected:
    BugReportButton() = default;
    void initInstance() override;
    void destroy() override;

private:
    void showUnlessInIntro();
    void handleTouch(display::TouchEvent& event);
    void showTooltip(bool isShown);

    std::weak_ptr<BugReportWindow> _window; ///< There is one at a time.
    display::Rectangle _area;               ///< In which taps close no window of the game.
    bool _isTooltipShown = false;
};

} // namespace game::ui
