#include "game/screens/settings/MergeAccountsPage.h"

#include "corelib/Logger.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AuthorizationManager.h"
#include "game/managers/TriggersManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/screens/settings/DarkPanel.h"
#include "game/screens/settings/SelectGameProgressesWindow.h"
#include "game/screens/settings/ShowMergeKeyWindow.h"
#include "game/ui/GameImage.h"
#include "game/ui/windows/InfoWindow.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "services/analytics/Analytics.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/popup/PopupOrganizer.h"

namespace game::screens {

using core::ResourcesData;
using managers::AuthorizationManager;
using managers::UserManager;
using ui::BitmapTextFormats;
using ui::GameButton;
using ui::GameTextField;
using ui::GameTextInput;

namespace {

constexpr int KEY_LENGTH = 10;
constexpr double CONTROLS_WIDTH = 350;
constexpr double LOCK_SIZE = 84; // As high as the input beside it.

void log(const char* event, const corelib::Properties& properties = {}) {
    services::Analytics::event("merge accounts", event, properties);
}

void showError(const char* textKey) {
    const auto& dictionaries = dic();
    const auto window = platform::create<ui::InfoWindow>();
    window->setTitle(dictionaries.getText("merge_accounts.error.title"));
    window->addContentText(dictionaries.getText(textKey));
    window->addBackButton();
    window->open();
    log("error", {{"errorKey", textKey}});
}

} // namespace

void MergeAccountsPage::createChildren() {
    SettingsPage::createChildren();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER, "merge_accounts.window.description")
        ->setWidth(1020);
    const auto row = column->add<toolkit::HorizontalGroup>(30);

    auto& keyPanel = addPanel(*row, "merge_accounts.generate_key.description");
    keyPanel.add<ui::GameImage>("lock.big")->setSize(LOCK_SIZE, LOCK_SIZE);
    const auto generate = keyPanel.add<GameButton>("merge_accounts.generate_key.button", true);
    generate->setMinWidth(CONTROLS_WIDTH);
    generate->addEventListener(GameButton::TRIGGERED, {this, &MergeAccountsPage::generateKey});

    auto& mergePanel = addPanel(*row, "merge_accounts.use_key.description");
    _mergeKeyInput = mergePanel.add<GameTextInput>();
    _mergeKeyInput->setWidth(CONTROLS_WIDTH);
    _mergeKeyInput->setMaxChars(KEY_LENGTH);
    _mergeKeyInput->addEventListener(
        GameTextInput::CHANGE, {this, [this] { _mergeAccountsButton->setEnabled(!_mergeKeyInput->text().empty()); }});
    _mergeAccountsButton = mergePanel.add<GameButton>("merge_accounts.use_key.button", true);
    _mergeAccountsButton->setMinWidth(CONTROLS_WIDTH);
    _mergeAccountsButton->addEventListener(GameButton::TRIGGERED, {this, &MergeAccountsPage::useKey});
    _mergeAccountsButton->setEnabled(false);
    log("open");
}

toolkit::VerticalGroup& MergeAccountsPage::addPanel(toolkit::Group& row, const char* textKey) {
    auto& panel = row.add<DarkPanel>(500, 330)->column();
    panel.add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER, textKey)->setWidth(460);
    return panel;
}

void MergeAccountsPage::destroy() {
    _waiting.end();
    SettingsPage::destroy();
}

void MergeAccountsPage::generateKey() {
    _waiting.begin();
    AuthorizationManager::getInstance().requestGenerateMergeKey(
        {this, &MergeAccountsPage::showKey}, {this, &MergeAccountsPage::handleRefused});
}

void MergeAccountsPage::showKey(const std::string& key) {
    _waiting.end();
    log("generate key");
    toolkit::PopupOrganizer::closeAllByClass<ShowMergeKeyWindow>();
    if (key.empty())
        screens::showError("merge_accounts.error.unknown");
    else
        platform::create<ShowMergeKeyWindow>(key)->open();
}

void MergeAccountsPage::useKey() {
    _waiting.begin();
    log("use key");
    _mergeKey = _mergeKeyInput->text();
    AuthorizationManager::getInstance().requestGetUserIdByMergeKey(
        _mergeKey, {this, &MergeAccountsPage::handleUserFound}, {this, &MergeAccountsPage::handleRefused});
}

void MergeAccountsPage::handleUserFound(int userId) {
    if (userId == UserManager::getInstance().userId())
        showError("merge_accounts.error.same_platform");
    else
        UserManager::getInstance().requestGetUserInfo({this, &MergeAccountsPage::askWhichStays}, userId);
}

void MergeAccountsPage::askWhichStays(UserManager::StartUserInfo& remote) {
    _waiting.end();
    const auto& user = UserManager::getInstance();
    const int localId = user.userId(), remoteId = remote.user_info().user_id();
    const SelectGameProgressesWindow::Progress ours{
        user.nick(), user.userLevel(), user.resources(), {this, [this, localId] { merge(localId); }}};
    const SelectGameProgressesWindow::Progress theirs{remote.user_info().nick(), remote.user_info().strength(),
        ResourcesData(remote.balance()), {this, [this, remoteId] { merge(remoteId); }}};
    platform::create<SelectGameProgressesWindow>(ours, theirs)->open();
    log("select account",
        {{"localNick", ours.nick}, {"localLevel", ours.level}, {"localBalance", ours.balance.toString()},
            {"remoteNick", theirs.nick}, {"remoteLevel", theirs.level}, {"remotealance", theirs.balance.toString()}});
}

void MergeAccountsPage::merge(int keptUserId) {
    _waiting.begin();
    log("merge account",
        {{"keepLocal", keptUserId == UserManager::getInstance().userId()}, {"selectedUserId", keptUserId}});
    AuthorizationManager::getInstance().requestMergeTwoAccounts(
        keptUserId, _mergeKey, {this, &MergeAccountsPage::handleMerged}, {this, &MergeAccountsPage::handleRefused});
}

void MergeAccountsPage::handleMerged(int userId) {
    corelib::Logger::logInfo(this, "merge accounts success to user_id: " + std::to_string(userId));
    log("complete", {{"userId", userId}});
    if (userId == UserManager::getInstance().userId())
        managers::TriggersManager::getInstance().requestGetTriggerValues();
    else
        core::Core::reinit(); // As the one who stays.
    navigation::ScreenManager::getInstance().closeScreenByName(ScreenNames::SETTINGS);
}

void MergeAccountsPage::handleRefused(int code) {
    using Errors = proto::auth::mergeTwoAccounts::Errors;
    if (code == Errors::NO_SUCH_MERGE_KEY)
        showError("merge_accounts.error.no_such_merge_key");
    else if (code == Errors::MERGE_KEY_EXPIRED)
        showError("merge_accounts.error.merge_key_expired");
    else
        _waiting.end(); // The rest has been reported.
}

void MergeAccountsPage::showError(const char* textKey) {
    _waiting.end();
    screens::showError(textKey);
}

} // namespace game::screens
