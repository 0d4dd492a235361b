#pragma once

#include "game/screens/ScreenWithTabs.h"

namespace game::screens {

/// All that can be had, for what one wins and for money.
class ShopScreen : public ScreenWithTabs {
public:
    static constexpr const char* NAME = ScreenNames::SHOP;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void prepareForShow() override;
    void hide(platform::Callback<void()> callback) override;
    bool admits(navigation::PopupWindowTypes type) const override;

protected:
    ShopScreen();
    void initInstance() override;
    void showStartingTab(const std::string& tabName) override;

private:
    std::string _bankTabName; ///< What the bank opens with.
    int _wantedResourceId = 0;
};

} // namespace game::screens
