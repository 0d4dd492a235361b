#pragma once

#include "game/core/Waiting.h"
#include "game/screens/user/runes/RuneActions.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/rewards/ResourceRange.h"
#include "game/ui/text/BottomTextPanel.h"

namespace game::screens {

/// What the chosen action does to the rune, what it costs, and the button that does it.
class RuneActionsBottomPanel : public toolkit::HorizontalGroup {
public:
    void show(const data::SelectedRuneData& rune, RuneAction action);
    /// The player has just tapped where the button lies now.
    void letRead();
    /// What was asked for has happened.
    void unlock() { _waiting.end(); }
    /// The rune is on its way from its avatar to the bag.
    bool isUnequipping() const { return _isUnequipping; }

protected:
    RuneActionsBottomPanel();
    void createChildren() override;
    void initInstance() override;
    void destroy() override;

private:
    void showPrice();
    void showBreakingReward();
    void apply();
    void unequip();
    void upgrade(bool isGuaranteed);
    void handleUpgraded(bool isUpgraded, bool isBroken);

    data::SelectedRuneData _rune;
    RuneAction _action{};
    bool _isUnequipping = false;
    std::shared_ptr<ui::BottomTextPanel> _panel;
    std::shared_ptr<ui::ResourceRange> _reward;
    std::shared_ptr<ui::GreenPriceButton> _button;
    core::Waiting _waiting; ///< Until the rune has changed, or is gone.
};

} // namespace game::screens
