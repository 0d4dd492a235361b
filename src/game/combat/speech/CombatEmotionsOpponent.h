#pragma once

#include "game/ui/GameImage.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::combat {

/// Silences the opponent's emotions, and lets them be seen again.
class CombatEmotionsOpponent : public toolkit::ButtonComponent {
protected:
    explicit CombatEmotionsOpponent(platform::Callback<void(bool isMuted)> muted) : _muted(std::move(muted)) {}
    void createChildren() override;
    void handleTriggered() override;

private:
    platform::Callback<void(bool isMuted)> _muted;
    bool _isMuted = false;
    std::shared_ptr<ui::GameImage> _icon;
};

} // namespace game::combat
