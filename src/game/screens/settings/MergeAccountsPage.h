#pragma once

#include "game/core/Waiting.h"
#include "game/managers/UserManager.h"
#include "game/screens/settings/SettingsPage.h"
#include "game/ui/buttons/GameButton.h"
#include "game/ui/text/GameTextInput.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// Makes one account of the two that a player has on two devices. One device shows a key, the other one takes it and
/// asks which progress shall stay.
class MergeAccountsPage : public SettingsPage {
protected:
    MergeAccountsPage() : SettingsPage("merge_accounts.window.title", "settings.emblem.merge") {}
    void createChildren() override;
    void destroy() override;

private:
    toolkit::VerticalGroup& addPanel(toolkit::Group& row, const char* textKey);
    void generateKey();
    void showKey(const std::string& key);
    void useKey();
    void handleUserFound(int userId);
    void askWhichStays(managers::UserManager::StartUserInfo& remote);
    void merge(int keptUserId);
    void handleMerged(int userId);
    void handleRefused(int code);
    void showError(const char* textKey);

    std::shared_ptr<ui::GameTextInput> _mergeKeyInput;
    std::shared_ptr<ui::GameButton> _mergeAccountsButton;
    std::string _mergeKey; ///< Whose account was looked up; the field may hold another by now.
    core::Waiting _waiting;
};

} // namespace game::screens
