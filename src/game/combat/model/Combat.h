#pragma once

#include "game/combat/model/CombatController.h"
#include "game/combat/model/CombatGameModel.h"
#include "game/combat/model/CombatState.h"

namespace game::combat {

class CombatServerEventProcessor;

/// The player's way through one duel, from the request to the result. Those who lead it call its moves; all others
/// watch the state.
class Combat : public platform::Object {
public:
    static CombatState& getState();
    /// It has begun, and its result is still to come.
    static bool isInGame() { return getState().currentStateId() == CombatState::GAME; }
    /// Made when there is none.
    static std::shared_ptr<Combat> getCurrent();
    static bool hasCurrent();
    static void destroyCurrent();
    /// The player wishes for a duel: a new one, whatever is still to be heard of the one before.
    static std::shared_ptr<Combat> beginRequest();
    /// He does not wish for it any more. Until the server has agreed it is the current one.
    void giveUp() { _isGivenUp = true; }
    bool isGivenUp() const { return _isGivenUp; }
    /// For answers: he may long be looking for another one.
    bool isCurrent() const { return !isDisposed(); }

    /// Null before the game.
    const std::shared_ptr<CombatGameModel>& model() const { return _model; }
    const std::shared_ptr<CombatController>& controller() const { return _controller; }
    /// The view tells it when it stands, by `handleViewEntered` of the controller.
    void setView(const std::shared_ptr<ICombatView>& view) { _controller->setView(view); }

    // A move to the state in which the combat already is changes nothing.
    void moveToIdleState();
    void moveToRequestState();
    void moveToMatchingState(corelib::CountdownData countdown);
    void moveToPreparingState(corelib::CountdownData countdown, const CombatUserData& opponent);
    /// False when this is no state of a duel.
    bool moveToGameState(const proto::combat::GameInfo& gameInfo);
    void moveToResultState();

protected:
    Combat() = default;
    void initInstance() override;
    void destroy() override;

private:
    void markPayingUsers();

    std::shared_ptr<CombatController> _controller;
    // Null before the game:
    std::shared_ptr<CombatGameModel> _model;
    std::shared_ptr<CombatServerEventProcessor> _server;
    bool _isGivenUp = false;
};

} // namespace game::combat
