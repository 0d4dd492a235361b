#include "game/screens/ScreenWithTabs.h"

#include "display/Tween.h"
#include "game/core/Core.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/header/Header.h"
#include "services/analytics/Analytics.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;
using toolkit::HorizontalAlign;

namespace {

constexpr double FADE_TIME = 0.15;

} // namespace

void ScreenWithTabs::createChildren() {
    BaseScreen::createChildren();
    const auto column = add<toolkit::VerticalGroup>();
    column->fill();
    column->setHAlign(HorizontalAlign::CENTER);
    column->margin().setTop(ui::Header::HEIGHT);
    _contentContainer = column->add<toolkit::SimpleGroup>();
    _contentContainer->fill();
    _contentContainer->setHAlign(HorizontalAlign::CENTER);
    _contentContainer->setVAlign(toolkit::VerticalAlign::CENTER);
    _buttonsRow = column->add<ScreenButtonsRow>();
    _buttonsRow->margin().setBottom(20);
    _buttonsRow->addEventListener(ScreenButtonsRow::CHANGE, {this, &ScreenWithTabs::handleTabPicked});
}

void ScreenWithTabs::destroy() {
    _fadingLock.release();
    _waiting.end();
    if (_tabContentView)
        _tabContentView->dispose(); // It may not be a child yet.
    BaseScreen::destroy();
}

std::shared_ptr<ScreenTabButton> ScreenWithTabs::addTab(
    const std::string& tabName, const std::string& buttonTextKey, std::function<Page()> factory) {
    if (_defaultTabName.empty())
        _defaultTabName = tabName;
    _factories[tabName] = std::move(factory);
    return _buttonsRow->addButton(tabName, buttonTextKey);
}

void ScreenWithTabs::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    const auto* withTabs = dynamic_cast<const navigation::ScreenWithTabsParams*>(params.get());
    const std::string wanted = withTabs ? withTabs->startingTabName : "";
    BaseScreen::applyParams(params);
    showStartingTab(_factories.contains(wanted) ? wanted : _defaultTabName);
}

void ScreenWithTabs::showStartingTab(const std::string& tabName) {
    _buttonsRow->setActiveTabByName(tabName);
    _nextTabName = tabName;
    showTab();
}

void ScreenWithTabs::handleTabPicked(platform::Event& event) {
    _nextTabName = *event.data<std::string>();
    _fadingLock = core::Core::game().inputLocks().lock();
    auto& clock = FrameClock::game();
    clock.removeTweens(_tabContentView.get());
    clock.tween(_tabContentView, FADE_TIME, TransitionFunctions::easeIn)
        .fadeTo(0)
        .onComplete({this, &ScreenWithTabs::showTab});
}

void ScreenWithTabs::showTab() {
    _fadingLock.release();
    if (_nextTabName == _currentTabName) {
        if (_tabContentView) // It may have been on its way out, or not quite in yet.
            FrameClock::game().tween(_tabContentView, FADE_TIME, TransitionFunctions::easeOut).fadeTo(1);
        return;
    }
    _currentTabName = _nextTabName;
    const Page former = std::exchange(_tabContentView, _factories.at(_currentTabName)());
    if (former)
        former->removeFromParent(true);
    services::Analytics::screen(_currentTabName);
    if (_tabContentView->isReadyToShow()) {
        revealPage();
        return;
    }
    setContentReady(false); // The screen itself is not shown without its first page.
    _tabContentView->addEventListener(EVENT_READY, {this, &ScreenWithTabs::revealPage});
    _waiting.beginForFiles({this, &ScreenWithTabs::revealPage});
}

void ScreenWithTabs::revealPage() {
    _waiting.end();
    _tabContentView->removeEventListener(EVENT_READY, {this, &ScreenWithTabs::revealPage});
    _contentContainer->addChild(_tabContentView);
    _tabContentView->setAlpha(0);
    FrameClock::game().tween(_tabContentView, FADE_TIME, TransitionFunctions::easeOut).fadeTo(1);
    setContentReady(true);
}

} // namespace game::screens
