#pragma once

#include "game/core/Waiting.h"
#include "game/screens/BaseScreen.h"
#include "game/ui/background/Background.h"
#include "game/ui/header/Header.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// Shows one screen at a time, between the background and the header. A screen comes when all its pictures are there,
/// and the game takes no touches while screens change.
class ScreensContainer : public toolkit::SimpleGroup, public navigation::IScreensContainer {
public:
    ui::Header& header() { return *_header; }

    void showScreen(std::shared_ptr<navigation::IScreen> screen) override;
    void hideScreen(platform::Callback<void()> completeHandler) override;
    void hideScreenImmediate() override;
    void setTitleText(const std::string& text) override { _header->setTitleText(text); }
    void setBackButtonVisible(bool isVisible) override { _header->setBackButtonVisible(isVisible); }

protected:
    ScreensContainer() = default;
    void createChildren() override;

private:
    void clearPendingScreen();
    bool isPendingReady() const;
    void handlePartReady();
    void forceShow();
    void showPendingScreen();
    void completeShow();
    void completeHide();
    /// Between two screens that want it, it stays.
    void shadeBackground(bool isShaded);

    std::shared_ptr<ui::Background> _background;
    std::shared_ptr<toolkit::SimpleGroup> _shade;
    std::shared_ptr<toolkit::SmartDisplayObjectContainer> _screensContainer;
    std::shared_ptr<ui::Header> _header;

    std::shared_ptr<BaseScreen> _currentScreen;
    std::shared_ptr<BaseScreen> _pendingScreen;
    core::Waiting _waiting; ///< For its pictures.
    platform::Callback<void()> _screenHidden;
    core::InputLock _changeLock; ///< From the end of one screen to the beginning of the next.
};

} // namespace game::screens
