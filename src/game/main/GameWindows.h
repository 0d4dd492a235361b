#pragma once

#include "game/core/IGame.h"
#include "game/managers/PersonalOptionData.h"
#include "game/navigation/IPlayerWindows.h"
#include "platform/Object.h"

#include <map>
#include <memory>

namespace game::ui {
class LayoutPopupContainer;
}

namespace game::main {

/// The windows that others ask for without knowing them.
class GameWindows : public core::IGameWindows, public navigation::IPlayerWindows {
public:
    void showFatalError(const std::string& text) override;
    void hideFatalError() override;
    void showError(const std::string& title) override;
    void showServerSoftStop() override;
    void showSoftStopNotice() override;
    void showNotEnoughResource(int resourceId) override;
    void showBuyResource(int resourceId) override;
    void showLockedContent(int contentLockId) override;
    void showIntroduction(platform::Callback<void()> passed) override;
    void showNewsExpired() override;
    void showOfferExpired() override;
    void showEventExpired(platform::Callback<void()> closed) override;
    bool showNewLevel() override;
    void showRateGame(platform::Callback<void()> closed) override;
    bool showPersonalOption(int optionId, const std::optional<corelib::CountdownData>& timeLeft,
        platform::Callback<void()> closed) override;
    void showStoreUnavailable() override;
    void showPetIsHungry() override;
    void showNoFreePetSlots() override;
    void showNoFreeRuneSlots() override;
    void closeMergeKey() override;
    void closeInfoWindows() override;

private:
    std::map<std::string, std::weak_ptr<platform::Object>> _errors; ///< Windows that are open, by title.
    std::shared_ptr<ui::LayoutPopupContainer> _offer;               ///< Until its pictures are there.
    std::vector<managers::PersonalOptionData> _offered;             ///< What it shows.
};

} // namespace game::main
