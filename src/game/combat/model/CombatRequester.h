#pragma once

#include "game/combat/model/CombatGameModel.h"

namespace game::combat {

/// Asks the server in a duel: for the user's moves, and how all stands when what it tells does not fit.
///
/// It may be slow to tell what its answers hold already. But in the user's turn nothing happens that he hasn't done:
/// when all of that has been told, an answer is sure to be right.
class CombatRequester : public platform::Object {
public:
    using Handler = platform::Callback<void()>;
    using Truth = platform::Callback<void(const proto::combat::GameInfo&)>;

    // --- The user's own moves ---

    /// The user sees it before the server knows of it; the handler takes it back.
    void swap(Position moved, Position other, Handler refused);
    void castSpell(const proto::combat::SpellKey& spellKey, Position position, Handler succeeded, Handler failed);
    void expressEmotion(int emotionId);

    /// What the server tells does not follow from what we believe: it is asked how all stands, as soon as its answer is
    /// sure to be right.
    void doubt(std::string_view reason);

    // --- For the one who plays the duel back ---

    void startGame(std::shared_ptr<CombatGameModel> model);
    /// The user may act. Unless an event has told so, events from before it may still be on their way.
    void handleTurn(bool isNew, bool isToldByEvent);
    void handleSpellTold();
    /// He sees stones where he has moved them, and the field doesn't have them there yet.
    bool isSwapAhead() const { return _turn.isSwapAhead; }
    /// It has them now, or nothing will ever be told of it.
    void settleSwap() { _turn.isSwapAhead = false; }
    /// The server has said how all stands: in the user's turn that was announced last, or at another moment.
    void handleTruth(const CombatGameModel& truth, bool isInHisTurn);
    /// He has seen all, and it is his turn.
    void clearDoubt();

protected:
    /// Whoever shows the truth hears of each refusal too: it may have come before, and wait for that.
    CombatRequester(Truth told, Handler refused) : _told(std::move(told)), _refused(std::move(refused)) {}

private:
    static void reportReady(const CombatGameModel& truth);
    bool hasHeardAll() const { return _turn.isToldByEvent && !_turn.isSwapAhead && _turn.spellsUntold == 0; }

    /// What the user has done in his turn.
    struct Turn {
        bool isToldByEvent = false;
        bool isSwapAhead = false;
        int spellsUntold = 0;
        int questions = 0; ///< How all stands.
    };

    Truth _told;
    Handler _refused;
    std::shared_ptr<CombatGameModel> _model; ///< Null before the game.
    Turn _turn;                              ///< The last that was announced.
    bool _isInDoubt = false;                 ///< Of what we believe of the duel.
};

} // namespace game::combat
