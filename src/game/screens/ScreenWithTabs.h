#pragma once

#include "game/core/Waiting.h"
#include "game/screens/BaseScreen.h"
#include "game/screens/ScreenButtonsRow.h"
#include "toolkit/component/groups/SimpleGroup.h"

#include <functional>
#include <map>

namespace game::screens {

/// A screen of several pages, one of which is there at a time. A page is made when its tab is chosen.
class ScreenWithTabs : public BaseScreen {
public:
    /// Shows the tab that the parameters name.
    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    ScreenWithTabs() = default;
    void createChildren() override;
    void destroy() override;

    using Page = std::shared_ptr<toolkit::SmartDisplayObjectContainer>;
    /// The first one is shown when none is named.
    std::shared_ptr<ScreenTabButton> addTab(
        const std::string& tabName, const std::string& buttonTextKey, std::function<Page()> factory);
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
    core::InputLock _fadingLock; ///< While the former page goes.
    core::Waiting _waiting;      ///< For the pictures of the next one.
};

} // namespace game::screens
