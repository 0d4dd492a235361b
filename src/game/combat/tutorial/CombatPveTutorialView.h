#pragma once

#include "game/combat/tutorial/TutorialHint.h"
#include "toolkit/stage/StageSizeProcessor.h"

namespace game::combat {

/// Teaches the game during the first combats of the campaign: at the beginning of the player's turns it darkens
/// everything but what matters now. While a hint is shown, nothing else can be touched.
class CombatPveTutorialView : public toolkit::SimpleGroup, public toolkit::IStageResizeListener {
public:
    /// The player may act in this turn: its hints follow each other. Once for each turn.
    void processTurn(int turnNumber);
    /// Also while it still waits for the stones to fall in.
    bool isShowingHint() const { return _hint != nullptr; }
    /// What is lifted goes back to its place.
    void closeHints();

    void handleStageResize(int width, int height) override;

protected:
    CombatPveTutorialView(std::shared_ptr<CombatView> combatView, int pveCombatId)
        : _combatView(combatView), _pveCombatId(pveCombatId) {}
    void initInstance() override;
    void createChildren() override;
    void destroy() override;

private:
    void showNextHint();
    void liftVeil();
    void showHint();
    void closeHint();
    void handleFailure(platform::Event& event);

    std::weak_ptr<CombatView> _combatView;
    int _pveCombatId;
    std::shared_ptr<display::Quad> _veil;
    std::vector<TutorialHintParameters::Record> _hints; ///< Still to come in this turn.
    std::shared_ptr<TutorialHint> _hint;
    int _lastTurnNumber = -1;
};

} // namespace game::combat
