#include "game/combat/model/CombatRequester.h"

#include "corelib/Logger.h"
#include "game/combat/model/CellMatches.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/core/ServerRequester.h"

namespace game::combat {

namespace {

constexpr int MOST_QUESTIONS = 3; ///< In a turn: the server may never agree with itself.

proto::combat::Position messageOf(Position place) {
    proto::combat::Position message;
    message.set_x(place.x);
    message.set_y(place.y);
    return message;
}

} // namespace

// --- The user's own moves ---

void CombatRequester::swap(Position moved, Position other, Handler refused) {
    _turn.isSwapAhead = true;
    proto::combat::doTurn::Request request;
    *request.mutable_pos1() = messageOf(moved);
    *request.mutable_pos2() = messageOf(other);
    ServerRequester::ask<proto::combat::doTurn>(request, {},
        whileAlive([this, moved, other, refused = std::move(refused)](int errorCode) {
            _turn.isSwapAhead = false;
            refused();
            if (!core::GameErrorsProcessor::getInstance().checkForServerErrors(errorCode) && _model) {
                const CellMatches matches([this](Position place) { return _model->field().cellId(place); });
                if (!matches.findForSwap(moved, other).empty()) // Otherwise he has tried it all the same.
                    doubt("a swap that makes a line was refused");
            }
            _refused();
        }),
        {.isQuiet = true, .isUrgent = true});
}

void CombatRequester::castSpell(
    const proto::combat::SpellKey& spellKey, Position position, Handler succeeded, Handler failed) {
    ++_turn.spellsUntold;
    proto::combat::castSpell::Request request;
    *request.mutable_spell_key() = spellKey;
    *request.mutable_position() = messageOf(position);
    ServerRequester::ask<proto::combat::castSpell>(request, std::move(succeeded),
        whileAlive([this, failed = std::move(failed)] {
            _turn.spellsUntold = 0;
            failed();
            doubt("a spell that is ready was refused");
            _refused();
        }),
        {.isQuiet = true, .isUrgent = true});
}

void CombatRequester::expressEmotion(int emotionId) {
    proto::combat::expressEmotion::Request request;
    request.set_emotion_id(emotionId);
    ServerRequester::ask<proto::combat::expressEmotion>(request, {}, {}, {.isQuiet = true, .isOptional = true});
}

// --- How all stands ---

void CombatRequester::startGame(std::shared_ptr<CombatGameModel> model) {
    _model = std::move(model);
    reportReady(*_model);
}

/// Again when the server, asked later, still waits for him: a server that is about to stop refuses whatever it likes.
/// By the time it hears so the duel may have begun or ended, which it tells by itself.
void CombatRequester::reportReady(const CombatGameModel& truth) {
    using Errors = proto::combat::readyToCombat::Errors;
    if (truth.lazyPlayers().leftPlayer().state() == proto::combat::playerInfo::State::NOT_READY_TO_COMBAT)
        ServerRequester::ask<proto::combat::readyToCombat>({}, {},
            {.expected = {Errors::GAME_NOT_FOUND, Errors::GAME_HAS_INVALID_STATE, Errors::PLAYER_HAS_INVALID_STATE}});
}

void CombatRequester::handleTurn(bool isNew, bool isToldByEvent) {
    if (isNew)
        _turn = {}; // Whatever has become of his moves in the last one.
    _turn.isToldByEvent |= isToldByEvent;
}

void CombatRequester::handleSpellTold() {
    if (_turn.spellsUntold > 0)
        --_turn.spellsUntold;
}

void CombatRequester::handleTruth(const CombatGameModel& truth, bool isInHisTurn) {
    _isInDoubt = !isInHisTurn || !hasHeardAll();
    reportReady(truth);
}

void CombatRequester::doubt(std::string_view reason) {
    corelib::Logger::logWarning(this, "the server's duel is another one: " + std::string(reason));
    _isInDoubt = true;
}

void CombatRequester::clearDoubt() {
    if (!_isInDoubt || !hasHeardAll() || _turn.questions == MOST_QUESTIONS)
        return;
    _isInDoubt = false;
    ++_turn.questions;
    const auto handleAnswer = [this](const proto::combat::getGameInfo::Response& answer) { _told(answer.game_info()); };
    ServerRequester::ask<proto::combat::getGameInfo>(
        {}, {this, handleAnswer}, {}, {.isQuiet = true, .isOptional = true});
}

} // namespace game::combat
