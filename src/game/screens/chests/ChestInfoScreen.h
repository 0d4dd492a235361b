#pragma once

#include "game/navigation/ScreenParams.h"
#include "game/screens/BaseScreen.h"

namespace game::screens {

/// What a chest may hold, without opening it.
class ChestInfoScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::CHEST_INFO;
    using Params = navigation::ChestInfoScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    ChestInfoScreen();

private:
    void showChest(const std::shared_ptr<data::ItemData>& chest);
};

} // namespace game::screens
