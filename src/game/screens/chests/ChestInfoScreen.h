#pragma once

#include "game/managers/ScreenParams.h"
#include "game/screens/BaseScreen.h"

namespace game::screens {

/// What a chest may hold, without opening it.
class ChestInfoScreen : public BaseScreen {
public:
    using Params = managers::ChestInfoScreenParams;

    void applyParams(std::shared_ptr<managers::BaseScreenParams> params) override;

protected:
    ChestInfoScreen();

private:
    void showChest(const std::shared_ptr<data::ItemData>& chest);
    void close();
};

} // namespace game::screens
