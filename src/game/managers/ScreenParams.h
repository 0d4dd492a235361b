#pragma once

#include "game/managers/IScreen.h"

#include <string>

namespace game::managers {

/// For screens with tabs.
struct ScreenWithTabsParams : BaseScreenParams {
    explicit ScreenWithTabsParams(std::string tab = {}) : startingTabName(std::move(tab)) {}

    std::string startingTabName;
};

struct ShopScreenParams : ScreenWithTabsParams {
    explicit ShopScreenParams(std::string tab, std::string bankTab = {})
        : ScreenWithTabsParams(std::move(tab)), bankTabName(std::move(bankTab)) {}

    std::string bankTabName; ///< Within the bank.
};

} // namespace game::managers
