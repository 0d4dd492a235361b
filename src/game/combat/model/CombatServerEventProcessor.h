#pragma once

#include "game/combat/model/CombatController.h"

namespace game::combat {

/// Cuts what the server tells of a running duel into actions, in its order, and brings the instant players up to date
/// at once. Made with the model: what came earlier is in the state that the game began with.
class CombatServerEventProcessor : public platform::Object {
protected:
    CombatServerEventProcessor(std::shared_ptr<CombatController> controller, std::shared_ptr<CombatGameModel> model)
        : _controller(std::move(controller)), _model(std::move(model)) {}
    void initInstance() override;

private:
    /// Where actions come from. Their data are parts of the event and keep it alive.
    struct Origin {
        std::string source;
        int actorUserId;
        std::shared_ptr<const google::protobuf::Message> event;
    };

    void handleEvent(int eventId, google::protobuf::Message* message);
    void process(int eventId, const google::protobuf::Message& message);
    void processPlayersAreReady(std::shared_ptr<const proto::combat::PlayersAreReadyEvent> event);
    void processCombatPhase(std::shared_ptr<const proto::combat::CombatPhaseEvent> event);
    void processTurnDone(std::shared_ptr<const proto::combat::TurnDoneEvent> event);
    void processSpellCasted(std::shared_ptr<const proto::combat::SpellCastedEvent> event);
    void processDebugSpeech(int userId, const std::string& text);

    void push(const Origin& origin, const char* step, CombatActionData data);
    void pushPlayerChanges(const Origin& origin, const PlayersChanges& changes);
    void pushAppliedEffects(const Origin& origin,
        const google::protobuf::RepeatedPtrField<proto::combat::EffectApplied>& effects, bool bySpellCast = false,
        std::optional<Position> position = {});
    void pushTriggeredEffects(
        const Origin& origin, const google::protobuf::RepeatedPtrField<proto::combat::TriggeredEffect>& effects);
    void pushFieldChanges(const Origin& origin, const proto::combat::FieldChanges& changes);

    std::shared_ptr<CombatController> _controller;
    std::shared_ptr<CombatGameModel> _model;
};

} // namespace game::combat
