#pragma once

#include "game/screens/ScreenWithTabs.h"

namespace game::screens {

class SettingsScreen : public ScreenWithTabs {
public:
    static constexpr const char* NAME = ScreenNames::SETTINGS;

protected:
    SettingsScreen();
    void initInstance() override;
};

/// By these names the pages are opened and counted.
struct SettingsScreenTabs {
    static constexpr const char* MAIN = "main";
    static constexpr const char* CHANGE_NICK = "changeNick";
    static constexpr const char* PROMO = "promo";
    static constexpr const char* MERGE_ACCOUNTS = "mergeAccounts";
};

} // namespace game::screens
