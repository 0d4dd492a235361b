#pragma once

#include "game/core/InputLock.h"
#include "game/ui/buttons/GreenButtons.h"
#include "toolkit/component/FreezableContainer.h"
#include "toolkit/popup/PopupContainer.h"

namespace game::ui {

/// The base of the game's windows. While one waits for its pictures, the game takes no touches.
class GamePopupContainer : public toolkit::PopupContainer {
public:
    platform::Callback<void()> closeHandler; ///< The window has gone.

protected:
    GamePopupContainer() = default;
    void handleNotReadyForOpen() override;
    void handleReadyForOpen() override;
    void handleClose() override;
    void destroy() override;

    bool _needShowWaitingScreenWhenNotReady = true;

private:
    core::InputLock _inputLock;
};

/// A window that is one group. All of it counts as inside.
class LayoutPopupContainer : public GamePopupContainer {
public:
    void addPopupContentObject(std::shared_ptr<display::DisplayObject> object) {
        _mainGroup->addChild(std::move(object));
    }
    toolkit::SimpleGroup& mainGroup() { return *_mainGroup; }

protected:
    LayoutPopupContainer() = default;
    void createChildren() override;
    void handleReadyForOpen() override;
    void handleSizeUpdated() override;
    virtual void updateContentRect();

    std::shared_ptr<toolkit::SimpleGroup> _mainGroup;
};

/// The framed panel in the middle of a window, with a button to close it. It comes as one picture and grows a little.
class AnimatedWindowContainer : public toolkit::FreezableContainer {
public:
    static constexpr std::string_view CLOSE = "close";

    void addWindowContentObject(std::shared_ptr<display::DisplayObject> object) {
        _mainGroup->addChild(std::move(object));
    }
    void show();

protected:
    AnimatedWindowContainer() = default;
    void createChildren() override;

    std::shared_ptr<toolkit::SimpleGroup> _mainGroup;
    std::shared_ptr<CloseButton> _closeButton;
};

/// A short message in the middle that goes by itself.
class TextPopup : public LayoutPopupContainer {
public:
    void open() override;

protected:
    explicit TextPopup(std::string text) : _text(std::move(text)) { isModal = true; }
    void createChildren() override;

private:
    std::string _text;
};

} // namespace game::ui
