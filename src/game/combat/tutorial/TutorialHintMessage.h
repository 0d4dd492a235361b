#pragma once

#include "game/combat/tutorial/TutorialTapHint.h"

namespace game::combat {

/// Somebody says something.
class TutorialHintMessage : public TutorialTapHint {
protected:
    TutorialHintMessage(const TutorialHintParameters::Record& record, std::shared_ptr<CombatView> combatView)
        : TutorialTapHint(record, std::move(combatView), "Message", {"textPlayerSide"}, TextPlace::MIDDLE) {}
    void teach() override;
};

} // namespace game::combat
