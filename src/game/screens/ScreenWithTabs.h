#pragma once

#include "game/core/InputLock.h"
#include "game/screens/BaseScreen.h"
#include "game/ui/GameImage.h"
#include "game/ui/buttons/ContentMarks.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/utils/Patience.h"

#include <functional>
#include <map>

namespace game::screens {

/// A button that stands for a page. It shows a lock while the page is closed to the player, and a badge for news.
class ScreenTabButton : public toolkit::ButtonComponent {
public:
    void setTitleKey(const std::string& key) { _textField->setTextKey(key); }
    void setActive(bool isActive);
    /// Which page is closed to the player, and what tells of news on it.
    ui::ContentMarks& marks() { return *_marks; }

protected:
    ScreenTabButton() = default;
    void createChildren() override;

private:
    void updateMarks();

    std::shared_ptr<toolkit::HScale3Bar> _bgScaleBar;
    std::shared_ptr<ui::GameTextField> _textField;
    std::shared_ptr<ui::GameImage> _lockedImage;
    std::shared_ptr<ui::GameImage> _indicatorImage;
    toolkit::TexturePtr _bgTexture;
    toolkit::TexturePtr _activeBgTexture;
    std::shared_ptr<ui::ContentMarks> _marks;
};

/// One of the buttons is active.
class ScreenButtonsRow : public toolkit::HorizontalGroup {
public:
    /// The player has picked another tab; with its name (std::string).
    static constexpr std::string_view CHANGE = "change";

    std::shared_ptr<ScreenTabButton> addButton(const std::string& tabName, const std::string& textKey);
    void setActiveTabByName(const std::string& tabName);

protected:
    ScreenButtonsRow() = default;
    void initInstance() override;

private:
    void handleTriggered(const std::string& tabName);

    std::map<std::string, std::shared_ptr<ScreenTabButton>> _buttons;
    std::string _activeTab;
};

/// A screen of several pages, one of which is there at a time. A page is made when its tab is chosen.
class ScreenWithTabs : public BaseScreen {
public:
    /// Shows the tab that the parameters name.
    void applyParams(std::shared_ptr<managers::BaseScreenParams> params) override;

protected:
    ScreenWithTabs() = default;
    void createChildren() override;
    void destroy() override;

    using Page = std::shared_ptr<toolkit::SmartDisplayObjectContainer>;
    /// The first one is shown when none is named.
    std::shared_ptr<ScreenTabButton> addTab(const std::string& tabName, const std::string& buttonTextKey,
                                            std::function<Page()> factory);
    virtual void showStartingTab(const std::string& tabName);
    const Page& tabContentView() const { return _tabContentView; }
    const std::string& currentTabName() const { return _currentTabName; }

private:
    void handleTabPicked(platform::Event& event);
    void showTab();
    void revealPage();

    std::shared_ptr<toolkit::SimpleGroup> _contentContainer;
    std::shared_ptr<ScreenButtonsRow> _buttonsRow;
    std::map<std::string, std::function<Page()>> _factories;
    std::string _defaultTabName;
    std::string _currentTabName;
    std::string _nextTabName;
    Page _tabContentView;
    core::InputLock _inputLock;
    std::shared_ptr<toolkit::Patience> _patience;
};

} // namespace game::screens
