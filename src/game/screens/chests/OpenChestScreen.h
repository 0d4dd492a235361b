#pragma once

#include "game/core/Waiting.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/BaseScreen.h"
#include "game/screens/chests/IChestOpeningState.h"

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
    void completeShow() override;

private:
    void handleOpened(
        const std::vector<proto::common::RefundedReward>& rewards, const std::map<int, int>& quantitiesByArtikulId);
    void handleHidden();
    void showRewards();

    std::shared_ptr<const Params> _params;
    std::shared_ptr<ChestClosedState> _closedState;
    std::shared_ptr<IChestOpeningState> _openingState;
    core::Waiting _waiting;  ///< For its pictures.
    bool _isOpening = false; ///< There is no way back any more.
};

} // namespace game::screens
