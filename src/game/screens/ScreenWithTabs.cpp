#include "game/screens/ScreenWithTabs.h"

#include "display/Tween.h"
#include "game/core/Core.h"
#include "game/managers/ScreenParams.h"
#include "game/ui/header/Header.h"
#include "services/analytics/Analytics.h"

namespace game::screens {

using core::Core;
using display::FrameClock;
using display::TransitionFunctions;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using ui::textureOf;

namespace {

constexpr double FADE_TIME = 0.15;

} // namespace

// --- The button ---

void ScreenTabButton::createChildren() {
    ButtonComponent::createChildren();
    _bgTexture = textureOf("shop.button_bg");
    _activeBgTexture = textureOf("shop.button_active_bg");
    const auto box = add<toolkit::SimpleGroup>();
    box->setWidth(250);
    _bgScaleBar = box->add<toolkit::HScale3Bar>(_bgTexture, -1, 1);
    _bgScaleBar->setWidthType(toolkit::SizeType::FILL);
    _bgScaleBar->place(Anchor::CENTER, {-5, -5, -5, -5});
    _bgScaleBar->layerIndex = 1;
    _textField = box->add<ui::AutoFitTextField>(230, ui::BitmapTextFormats::MEDIUM_36_GRADIENT);
    _textField->center();
    _textField->layerIndex = 2;
    _lockedImage = box->add<ui::GameImage>("lock.blue.s");
    _lockedImage->place(Anchor::TOP_RIGHT, {.right = -10, .top = -40});
    _lockedImage->layerIndex = 3;
    _indicatorImage = box->add<ui::GameImage>("indicator");
    _indicatorImage->place(Anchor::TOP_RIGHT, {.right = 6, .top = -5});
    _indicatorImage->layerIndex = 4;
    _marks = platform::create<ui::ContentMarks>();
    _marks->setHandler({this, &ScreenTabButton::updateMarks});
    updateMarks();
}

void ScreenTabButton::setActive(bool isActive) {
    _bgScaleBar->setTexture(isActive ? _activeBgTexture : _bgTexture);
}

void ScreenTabButton::updateMarks() {
    _lockedImage->setVisible(_marks->isLocked());
    _indicatorImage->setVisible(_marks->haveChanges());
}

// --- The row ---

void ScreenButtonsRow::initInstance() {
    HorizontalGroup::initInstance();
    setGap(15);
    setRenderByLayersEnabled(true);
}

std::shared_ptr<ScreenTabButton> ScreenButtonsRow::addButton(const std::string& tabName, const std::string& textKey) {
    const auto button = add<ScreenTabButton>();
    button->setTitleKey(textKey);
    button->addEventListener(ScreenTabButton::TRIGGERED, {this, [this, tabName] { handleTriggered(tabName); }});
    _buttons[tabName] = button;
    if (_activeTab.empty())
        setActiveTabByName(tabName);
    return button;
}

void ScreenButtonsRow::setActiveTabByName(const std::string& tabName) {
    if (!_buttons.contains(tabName))
        return;
    _activeTab = tabName;
    for (const auto& [name, button] : _buttons)
        button->setActive(name == tabName);
}

void ScreenButtonsRow::handleTriggered(const std::string& tabName) {
    const auto& button = _buttons.at(tabName);
    if (tabName == _activeTab)
        return;
    if (button->marks().isLocked()) {
        Core::windows().showLockedContent(button->marks().contentLockId());
        return;
    }
    setActiveTabByName(tabName);
    dispatchEventWith(CHANGE, false, tabName);
}

// --- The screen ---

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
    _patience = platform::create<toolkit::Patience>();
}

void ScreenWithTabs::destroy() {
    _patience->dispose();
    _inputLock.release();
    if (_tabContentView)
        _tabContentView->dispose(); // It may not be a child yet.
    BaseScreen::destroy();
}

std::shared_ptr<ScreenTabButton> ScreenWithTabs::addTab(const std::string& tabName, const std::string& buttonTextKey,
                                                        std::function<Page()> factory) {
    if (_defaultTabName.empty())
        _defaultTabName = tabName;
    _factories[tabName] = std::move(factory);
    return _buttonsRow->addButton(tabName, buttonTextKey);
}

void ScreenWithTabs::applyParams(std::shared_ptr<managers::BaseScreenParams> params) {
    const auto* withTabs = dynamic_cast<const managers::ScreenWithTabsParams*>(params.get());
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
    _inputLock = Core::game().inputLocks().lock();
    auto& clock = FrameClock::game();
    clock.removeTweens(_tabContentView.get());
    clock.tween(_tabContentView, FADE_TIME, TransitionFunctions::easeIn)
        .fadeTo(0)
        .onComplete({this, &ScreenWithTabs::showTab});
}

void ScreenWithTabs::showTab() {
    _inputLock.release();
    if (_nextTabName == _currentTabName)
        return;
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
    _inputLock = Core::game().inputLocks().lock(true);
    _tabContentView->addEventListener(EVENT_READY, {this, &ScreenWithTabs::revealPage});
    _patience->start({this, &ScreenWithTabs::revealPage});
}

void ScreenWithTabs::revealPage() {
    _patience->stop();
    _tabContentView->removeEventListener(EVENT_READY, {this, &ScreenWithTabs::revealPage});
    _inputLock.release();
    _contentContainer->addChild(_tabContentView);
    _tabContentView->setAlpha(0);
    FrameClock::game().tween(_tabContentView, FADE_TIME, TransitionFunctions::easeOut).fadeTo(1);
    setContentReady(true);
}

} // namespace game::screens
