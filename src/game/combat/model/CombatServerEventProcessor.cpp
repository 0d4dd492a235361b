#include "game/combat/model/CombatServerEventProcessor.h"

#include "corelib/console/DebugCommand.h"
#include "game/core/Core.h"

#include <nlohmann/json.hpp>

namespace game::combat {

using google::protobuf::Message;
using proto::combat::EventIds;

namespace {

constexpr int MODULE = proto::combat::ModId::MODULE_ID;
/// Milliseconds after which an event is no news any more: the client was away.
constexpr double OLD = 5'000;

/// A copy that outlives the handling, for as long as something of it waits to be shown.
template <class Event>
std::shared_ptr<const Event> keep(const Message& message) {
    return std::make_shared<const Event>(static_cast<const Event&>(message));
}

} // namespace

void CombatServerEventProcessor::initInstance() {
    core::Core::connection().addModuleAllEventsHandler(MODULE, {this, &CombatServerEventProcessor::handleEvent});
    // A bubble to look at: "debug bubble lc" lets the user speak there.
    corelib::DebugCommand::registerCallback("bubble", whileAlive([this](const std::vector<std::string>& words) {
        if (words.empty())
            return false;
        const nlohmann::json message{{"view", "bubble"},
            {"elements", {{{"type", "image"}, {"key", "rune_grow_spell"}},
                             {{"type", "text"}, {"key", "Канал Магии"}, {"align", "center"}, {"size", 18}}}},
            {"params", {{"time", 2500}, {"target", words[0]}}}};
        processDebugSpeech(_model->leftPlayerUserId(), message.dump());
        _controller->advanceQueue();
        return true;
    }));
}

void CombatServerEventProcessor::handleEvent(int eventId, Message* message) {
    if (!message)
        return;
    process(eventId, *message);
    if (!_model->instantPlayers().deliverChanges())
        _controller->requester()->doubt("the players' skills are others");
    if (corelib::ServerTime::newsAge() > OLD || _controller->isFarBehind())
        _controller->catchUp();
    else
        _controller->advanceQueue();
}

void CombatServerEventProcessor::process(int eventId, const Message& message) {
    switch (eventId) {
    case EventIds::PLAYERS_ARE_READY:
        return processPlayersAreReady(keep<proto::combat::PlayersAreReadyEvent>(message));
    case EventIds::COMBAT_PHASE:
        return processCombatPhase(keep<proto::combat::CombatPhaseEvent>(message));
    case EventIds::TURN_DONE:
        return processTurnDone(keep<proto::combat::TurnDoneEvent>(message));
    case EventIds::SPELL_CASTED:
        return processSpellCasted(keep<proto::combat::SpellCastedEvent>(message));
    case EventIds::DEBUG_SPEECH: {
        const auto& speech = static_cast<const proto::combat::DebugSpeechEvent&>(message);
        return processDebugSpeech(speech.user_id(), speech.text());
    }
    case EventIds::OPPONENT_EXPRESSES_EMOTION:
        return _controller->reactToOpponentEmotion(
            static_cast<const proto::combat::OpponentExpressesEmotionEvent&>(message).emotion_id());
    }
}

// --- Events ---

void CombatServerEventProcessor::processPlayersAreReady(
    std::shared_ptr<const proto::combat::PlayersAreReadyEvent> event) {
    const std::shared_ptr<const PlayersChanges> changes(event, &event->players_changes());
    _controller->pushActionToLastPhase(
        {"handlePlayersAreReadyEvent", 0, ActionStartCombat{event->turn_owner_user_id(), changes}});
    _model->instantPlayers().applyPlayersChanges("handlePlayersAreReadyEvent", *changes);
}

void CombatServerEventProcessor::processCombatPhase(std::shared_ptr<const proto::combat::CombatPhaseEvent> event) {
    const Origin origin{"handleCombatPhaseEvent", event->turn_owner_user_id(), event};
    _controller->reactToNextPhase(
        int(event->combat_phase_id()), event->turn_owner_user_id(), event->next_turn_backtimer(), event->turn_number());
    pushPlayerChanges(origin, event->user_changes());
    pushAppliedEffects(origin, event->applied_effects());
    for (const auto& change : event->long_effects_change())
        push(origin, "pushLongEffectChanges", ActionLongEffectChange{{event, &change}});
    pushTriggeredEffects(origin, event->triggered_effects());
    for (const int delayedSpellId : event->applied_delayed_spells())
        push(origin, "pushAppliedDelayedSpells", ActionApplyDelayedSpell{delayedSpellId});
}

void CombatServerEventProcessor::processTurnDone(std::shared_ptr<const proto::combat::TurnDoneEvent> event) {
    const Origin origin{"handleTurnDoneEvent", event->actor_user_id(), event};
    _controller->reactToTurnDone(event->actor_user_id(), Position::of(event->pos1()), Position::of(event->pos2()));
    pushFieldChanges(origin, event->field_changes());
    pushAppliedEffects(origin, event->applied_effects());
    pushTriggeredEffects(origin, event->triggered_effects());
}

void CombatServerEventProcessor::processSpellCasted(std::shared_ptr<const proto::combat::SpellCastedEvent> event) {
    const Origin origin{"handleSpellCastedEvent", event->actor_user_id(), event};
    _controller->reactToSpellCasted(event->actor_user_id());
    const auto* caster = _model->instantPlayers().getPlayerByUserId(event->actor_user_id());
    if (caster && !caster->spells().canBeCast(event->spell_key()))
        _controller->requester()->doubt("a spell was cast that is not ready");
    pushPlayerChanges(origin, event->user_changes());
    if (event->delay() > 0)
        push(origin, "pushAddDelayedSpell",
            ActionAddDelayedSpell{int(event->delayed_spell_id()), event->spell_key().spell_id()});
    else
        push(origin, "pushSpell", ActionSpell{event->spell_key()});
    pushAppliedEffects(origin, event->applied_effects(), true, Position::of(event->position()));
    pushTriggeredEffects(origin, event->triggered_effects());
}

void CombatServerEventProcessor::processDebugSpeech(int userId, const std::string& text) {
    if (const auto message = CombatMessageData::parse(text))
        _controller->pushActionToLastPhase({"handleDebugSpeechEvent", userId, ActionCombatMessage{message}});
}

// --- Their parts ---

void CombatServerEventProcessor::push(const Origin& origin, const char* step, CombatActionData data) {
    _controller->pushActionToLastPhase({origin.source + "/" + step, origin.actorUserId, std::move(data)});
}

void CombatServerEventProcessor::pushPlayerChanges(const Origin& origin, const PlayersChanges& changes) {
    push(origin, "pushPlayerChanges", ActionPlayerChanges{{origin.event, &changes}});
    _model->instantPlayers().applyPlayersChanges(origin.source, changes);
}

void CombatServerEventProcessor::pushAppliedEffects(const Origin& origin,
    const google::protobuf::RepeatedPtrField<proto::combat::EffectApplied>& effects, bool bySpellCast,
    std::optional<Position> position) {
    for (const auto& effect : effects) {
        push(origin, "pushAppliedEffects", ActionEffectApplied{{origin.event, &effect}, bySpellCast, position});
        _model->instantPlayers().applyPlayersChanges(origin.source, effect.user_changes());
        if (!effect.field_changes().actions().empty())
            pushFieldChanges(origin, effect.field_changes());
    }
}

void CombatServerEventProcessor::pushTriggeredEffects(
    const Origin& origin, const google::protobuf::RepeatedPtrField<proto::combat::TriggeredEffect>& effects) {
    for (const auto& effect : effects) {
        push(origin, "pushTriggeredEffects", ActionTriggeredEffect{{origin.event, &effect}});
        PlayersChanges changes;
        auto& change = *changes.Add();
        change.set_user_id(int(effect.user_id()));
        *change.mutable_delta_skills() = effect.delta_skills();
        *change.mutable_current_skills() = effect.current_skills();
        _model->instantPlayers().applyPlayersChanges(origin.source, changes);
    }
}

void CombatServerEventProcessor::pushFieldChanges(const Origin& origin, const proto::combat::FieldChanges& changes) {
    push(origin, "pushFieldChanges", ActionFieldChanges{{origin.event, &changes}});
    for (const auto& action : changes.actions())
        if (action.has_cells_popped())
            _model->instantPlayers().applyPlayersChanges(origin.source, action.cells_popped().player_changes());
}

} // namespace game::combat
