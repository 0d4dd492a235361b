#pragma once

#include "game/core/InputLock.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/BaseScreen.h"
#include "game/screens/chests/IChestOpeningState.h"
#include "toolkit/utils/Patience.h"

namespace game::screens {

class ChestClosedState;

/// A chest and all that comes out of it.
class OpenChestScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::OPEN_CHEST;
    using Params = navigation::OpenChestScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void show(platform::Callback<void()> callback) override;

protected:
    OpenChestScreen();
    void destroy() override;

private:
    void handleOpened(
        const std::vector<proto::common::RefundedReward>& rewards, const std::map<int, int>& quantitiesByArtikulId);
    void handleHidden();
    void showRewards();

    std::shared_ptr<const Params> _params;
    std::shared_ptr<ChestClosedState> _closedState;
    std::shared_ptr<IChestOpeningState> _openingState;
    std::shared_ptr<toolkit::Patience> _patience; ///< With pictures that don't come.
    core::InputLock _waiting;                     ///< For them.
    bool _isOpening = false;                      ///< There is no way back any more.
};

} // namespace game::screens
