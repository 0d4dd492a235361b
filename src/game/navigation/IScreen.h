#pragma once

#include "game/navigation/PopupWindowTypes.h"
#include "platform/Callback.h"

#include <memory>
#include <string>

namespace game::navigation {

/// What a screen is opened with; screens that need more derive from it.
class BaseScreenParams {
public:
    virtual ~BaseScreenParams() = default;

    platform::Callback<void()> openCallback;  ///< The screen can be seen.
    platform::Callback<void()> closeCallback; ///< It is gone, or has been given other parameters.
};

/// A screen as the stack of screens knows it.
class IScreen {
public:
    virtual ~IScreen() = default;

    virtual const std::string& screenName() const = 0;
    /// Null clears what was there.
    virtual void applyParams(std::shared_ptr<BaseScreenParams> params) = 0;
    /// False: the screen has gone back by itself and stays.
    virtual bool handleBackButton() { return true; }
    /// What may open over it by itself; the rest waits for another screen.
    virtual bool admits(PopupWindowTypes /*type*/) const { return false; }
    virtual platform::Callback<void()> takeCloseCallback() = 0;
    virtual void disposeScreen() = 0;
};

/// Shows one screen at a time, with the header above it.
class IScreensContainer {
public:
    virtual ~IScreensContainer() = default;

    /// Null clears it.
    virtual void showScreen(std::shared_ptr<IScreen> screen) = 0;
    /// Calls when the shown one is out of sight: at once when there is none.
    virtual void hideScreen(platform::Callback<void()> completeHandler) = 0;
    /// Without moving, and without a call.
    virtual void hideScreenImmediate() = 0;

    virtual void setTitleText(const std::string& text) = 0;
    virtual void setBackButtonVisible(bool isVisible) = 0;
};

/// Makes screens by name.
class IScreenFactory {
public:
    virtual ~IScreenFactory() = default;

    /// There is such a screen, and these parameters are what it needs.
    virtual bool canCreate(const std::string& name, const BaseScreenParams* params) const = 0;
    virtual std::shared_ptr<IScreen> create(const std::string& name) = 0;
};

} // namespace game::navigation
