#pragma once

#include "game/core/IGame.h"
#include "game/screens/ScreensContainer.h"
#include "game/screens/ScreensFactory.h"
#include "game/ui/WaitingScreen.h"
#include "game/ui/report/BugReportButton.h"
#include "toolkit/stage/StageSizeProcessor.h"

namespace game::main {

/// The root of all that the game shows: the screens, above them windows, tooltips and the waiting screen. It takes
/// touches while nobody holds a lock.
class Game : public toolkit::SmartDisplayObjectContainer, public core::IGame, public toolkit::IStageResizeListener {
public:
    // The size for which everything is laid out.
    static constexpr int APP_WIDTH = 1720;
    static constexpr int APP_HEIGHT = 1080;

    void init(platform::Callback<void()> completeHandler) override;
    bool inited() const override { return _isInited; }
    void start() override;
    bool isReadyToShow() const override { return SmartDisplayObjectContainer::isReadyToShow(); }
    void whenReadyToShow(platform::Callback<void()> handler) override;
    core::InputLocks& inputLocks() override { return *_inputLocks; }
    screens::ScreensContainer& screensContainer() { return *_screensContainer; }

    void handleStageResize(int width, int height) override;

protected:
    Game() = default;
    void initInstance() override;
    void destroy() override;

private:
    void createViews();
    void preload();
    void handleReady();
    void handleLocksChanged(core::InputLocks::State state);

    platform::Callback<void()> _initComplete;
    platform::Callback<void()> _readyHandler; ///< Of the latest session: an earlier one waits no more.
    bool _isInited = false;
    screens::ScreensFactory _screensFactory;
    std::shared_ptr<screens::ScreensContainer> _screensContainer;
    std::shared_ptr<ui::WaitingScreen> _waitingScreen;
    std::shared_ptr<ui::BugReportButton> _bugReportButton; ///< On the overlay, from the first session on.
    std::unique_ptr<core::InputLocks> _inputLocks; ///< Ends first: it tells the waiting screen of each lock given back.
};

} // namespace game::main
