#include "game/screens/ScreenButtonsRow.h"

#include "game/navigation/IPlayerWindows.h"

namespace game::screens {

using navigation::IPlayerWindows;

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
        IPlayerWindows::getInstance().showLockedContent(button->marks().contentLockId());
        return;
    }
    setActiveTabByName(tabName);
    dispatchEventWith(CHANGE, false, tabName);
}

} // namespace game::screens
