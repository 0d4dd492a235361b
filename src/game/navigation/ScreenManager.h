#pragma once

#include "game/core/GameManager.h"
#include "game/navigation/IScreen.h"

#include <optional>

namespace game::navigation {

/// The open screens, in the order in which they were opened; the last one is shown. A screen that is opened again comes
/// back to the top as it was.
class ScreenManager : public GameManager {
public:
    /// The top screen is another one; with its name, empty when there is none.
    static constexpr std::string_view SCREEN_CHANGED = "ScreenChangedEvent";

    static ScreenManager& getInstance();

    void setScreensContainer(IScreensContainer* container) { _container = container; }
    void setScreenFactory(IScreenFactory* factory) { _factory = factory; }
    /// May refuse, and tell the player why.
    using Gate = platform::Callback<bool(const std::string& name)>;
    void setGate(Gate gate) { _gate = std::move(gate); }

    /// Empty when nothing is open.
    std::string currentScreenName() const;

    /// The player's screen lets such a pop-up open over it.
    bool admits(PopupWindowTypes type) const {
        return !_isEnding && !_openedScreens.empty() && _openedScreens.back()->admits(type);
    }

    /// One is on its way: it waits until the present one is out of sight. Another one would take its place, or cover it
    /// if it is the first.
    bool isOpeningScreen() const { return _change && !_change->name.empty(); }

    /// False when it does not open: locked, unknown, or without the parameters that it needs.
    bool openScreenByName(const std::string& name, std::shared_ptr<BaseScreenParams> params = nullptr);
    void closeScreenByName(const std::string& name);
    /// Closes the top screen, if it agrees.
    void handleBackButton();

    void setTitleText(const std::string& text) { _container->setTitleText(text); }
    void setBackButtonVisible(bool isVisible) { _container->setBackButtonVisible(isVisible); }

protected:
    ScreenManager() = default;
    void handleInit() override;
    void handleDeinit() override;

private:
    using Screens = std::vector<std::shared_ptr<IScreen>>;
    /// What comes when the shown screen is out of sight.
    struct Change {
        std::string name; ///< Empty: the top one of those that are left.
        std::shared_ptr<BaseScreenParams> params;
    };

    Screens::iterator find(const std::string& name);
    void close(Screens::iterator place);
    static void finish(IScreen& screen);
    void finishLeaving();
    void changeTo(Change change);
    void handleHidden();
    platform::Callback<void()> putOnTop(const Change& change);
    void showTop();
    void logCall(const std::string& call, const std::string& name);

    IScreensContainer* _container = nullptr;
    IScreenFactory* _factory = nullptr;
    Gate _gate;
    Screens _openedScreens;
    Screens _leavingScreens;       ///< Closed, but perhaps still to be seen.
    std::optional<Change> _change; ///< Under way.
    bool _isEnding = false;
};

} // namespace game::navigation
