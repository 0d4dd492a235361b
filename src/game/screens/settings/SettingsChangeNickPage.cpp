#include "game/screens/settings/SettingsChangeNickPage.h"

#include "game/data/DictionaryConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AuthorizationManager.h"
#include "game/managers/UserManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "platform/Utf8.h"
#include "proto/auth.pb.h"

namespace game::screens {

using managers::UserManager;
using ui::BitmapTextFormats;
using ui::GameTextInput;
using ui::GreenPriceButton;

namespace {

constexpr double CHECK_DELAY = 1;
constexpr const char* ERROR_ENTER_NICK = "enter_nick.enter_nick";

core::ResourcesData usualPrice() {
    return dic().getServicePrice(data::DictionaryConsts::SERVICE_CHANGE_NICK);
}

} // namespace

void SettingsChangeNickPage::createChildren() {
    SettingsPage::createChildren();
    _errorField = column->add<ui::GameTextField>();
    _nickInput = column->add<GameTextInput>();
    const auto& dictionaries = dic();
    _nickInput->setMaxChars(int(dictionaries.enterNickMaxChars()));
    _nickInput->setRestrict(dictionaries.enterNickRestrict());
    _nickInput->setText(UserManager::getInstance().nick());
    _nickInput->addEventListener(GameTextInput::CHANGE, {this, &SettingsChangeNickPage::handleEdited});
    _applyButton = column->add<GreenPriceButton>();
    _applyButton->setTextKey("change_nick.button");
    _applyButton->showResourcePrice(
        UserManager::getInstance().canChangeNickForFree() ? core::ResourcesData() : usualPrice());
    _applyButton->addEventListener(GreenPriceButton::TRIGGERED, {this, &SettingsChangeNickPage::apply});
    refuse(ERROR_ENTER_NICK);
    addEventListener(ADDED_TO_STAGE, {this, &SettingsChangeNickPage::checkNick}); // He may be back with rubies for it.
}

void SettingsChangeNickPage::destroy() {
    _waiting.end();
    SettingsPage::destroy();
}

void SettingsChangeNickPage::handleEdited() {
    _applyButton->setEnabled(false);
    _check.stop();
    _check = display::FrameClock::game().delayCall({this, &SettingsChangeNickPage::checkNick}, CHECK_DELAY);
}

void SettingsChangeNickPage::checkNick() {
    const std::string nick = _nickInput->text();
    if (nick == UserManager::getInstance().nick())
        refuse(ERROR_ENTER_NICK);
    else if (platform::fromUtf8(nick).size() < dic().enterNickMinChars())
        refuse("enter_nick.too_short");
    else
        managers::AuthorizationManager::getInstance().requestCheckNick(
            nick, {this, &SettingsChangeNickPage::accept}, {this, &SettingsChangeNickPage::handleRefused});
}

void SettingsChangeNickPage::accept(const std::string& nick) {
    if (nick != _nickInput->text())
        return; // The player goes on writing.
    _applyButton->setEnabled(true);
    _errorField->setTextFormat(BitmapTextFormats::MEDIUM_30_WHITE);
    _errorField->setTextKey("enter_nick.available");
}

void SettingsChangeNickPage::handleRefused(const std::string& nick, int code) {
    using Errors = proto::auth::checkNick::Errors;
    if (nick == _nickInput->text())
        refuse(code == Errors::ALREADY_EXISTS ? "enter_nick.already_exists"
               : code == Errors::CENSORED     ? "enter_nick.censored"
                                              : ERROR_ENTER_NICK);
}

void SettingsChangeNickPage::refuse(const char* textKey) {
    _applyButton->setEnabled(false);
    _errorField->setTextFormat(BitmapTextFormats::MEDIUM_30_ERROR);
    _errorField->setTextKey(textKey);
}

void SettingsChangeNickPage::apply() {
    _applyButton->setEnabled(false);
    _waiting.begin();
    UserManager::getInstance().requestChangeUserInfo(
        {.nick = _nickInput->text()}, {this, &SettingsChangeNickPage::complete}, {this, [this] { _waiting.end(); }});
}

void SettingsChangeNickPage::complete() {
    _waiting.end();
    corelib::Properties properties;
    usualPrice().addToLogProperties(properties, "spent");
    managers::UserProperties::sendEvent("action", "nick changed", properties);
    navigation::ScreenManager::getInstance().closeScreenByName(ScreenNames::SETTINGS);
}

} // namespace game::screens
