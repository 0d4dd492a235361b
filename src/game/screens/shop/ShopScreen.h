#pragma once

#include "game/screens/ScreenWithTabs.h"

namespace game::screens {

struct ShopScreenTabs {
    static constexpr const char* BANK = "bank";
    static constexpr const char* SUBSCRIPTIONS = "subscriptions";
    static constexpr const char* CHESTS = "chests";
    static constexpr const char* CONSUMABLES = "consumables";
    static constexpr const char* LOGIN_REWARDS = "loginRewards";
    static constexpr const char* SLOTS = "slots";
};

/// All that can be had, for what one wins and for money.
class ShopScreen : public ScreenWithTabs {
public:
    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void prepareForShow() override;
    void hide(platform::Callback<void()> callback) override;

protected:
    ShopScreen();
    void initInstance() override;
    void showStartingTab(const std::string& tabName) override;

private:
    std::string _bankTabName; ///< What the bank opens with.
};

} // namespace game::screens
