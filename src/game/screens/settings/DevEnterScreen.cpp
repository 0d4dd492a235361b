#include "game/screens/settings/DevEnterScreen.h"

#include "corelib/LaunchParams.h"
#include "game/managers/AuthorizationManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/buttons/GameButton.h"
#include "game/ui/windows/InfoWindow.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using corelib::LaunchParams;
using managers::AuthorizationManager;

namespace {

constexpr double INPUT_WIDTH = 380;
constexpr double GAP = 14;
constexpr const char* NO_TUID = "tuid is not set";

} // namespace

DevEnterScreen::DevEnterScreen() {
    header.needShowHeader = false;
}

void DevEnterScreen::createChildren() {
    BaseScreen::createChildren();
    add<ui::GameImage>("bg_cloud")->center();
    const auto column = add<toolkit::VerticalGroup>(GAP, toolkit::HorizontalAlign::CENTER);
    column->center();

    column->add<ui::GameTextField>()->setText("enter key");
    _deviceKeyInput = column->add<ui::GameTextInput>();
    _deviceKeyInput->setWidth(INPUT_WIDTH);
    _deviceKeyInput->setText(AuthorizationManager::deviceKey());
    addButton(*column, "Login", &DevEnterScreen::login);
    column->addChild(ui::createHorizontalSpacer());

    addButton(*column, "Registration", &DevEnterScreen::registerAnew);
    column->addChild(ui::createHorizontalSpacer());

    _tuidField = column->add<ui::GameTextField>();
    const std::string tuid = LaunchParams::getAppParamValue(LaunchParams::TUID);
    _tuidField->setText(tuid.empty() ? NO_TUID : tuid);
    addButton(*column, "Reset TUID", &DevEnterScreen::resetTuid);
}

void DevEnterScreen::addButton(toolkit::Group& column, const char* text, void (DevEnterScreen::*handler)()) {
    const auto button = column.add<ui::GameButton>("", true);
    button->setText(text);
    button->addEventListener(ui::GameButton::TRIGGERED, {this, handler});
}

void DevEnterScreen::login() {
    if (_deviceKeyInput->text().empty())
        return;
    AuthorizationManager::saveDeviceKey(_deviceKeyInput->text());
    AuthorizationManager::getInstance().login();
}

void DevEnterScreen::registerAnew() {
    close();
    AuthorizationManager::getInstance().autoRegistration();
}

void DevEnterScreen::resetTuid() {
    _tuidField->setText(NO_TUID);
    LaunchParams::setAppParamValue(LaunchParams::TUID, "");
}

} // namespace game::screens
