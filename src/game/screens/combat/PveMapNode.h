#pragma once

#include "game/animation/AnimationContainer.h"
#include "game/ui/RecordImage.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace proto::main::dictionaryData {
class PveCombat;
class PvePoint;
} // namespace proto::main::dictionaryData

namespace game::screens {

/// One combat on the map of the campaign. Who may not fight there yet does not see it.
class PveMapNode : public toolkit::ButtonComponent {
public:
    using CombatPtr = std::shared_ptr<const proto::main::dictionaryData::PveCombat>;

    const CombatPtr& pveCombat() const { return _pveCombat; }

    void updateState() { applyState(currentState()); }
    /// What has changed since is celebrated.
    void updateStateAnimated();

protected:
    explicit PveMapNode(CombatPtr pveCombat) : _pveCombat(std::move(pveCombat)) {}
    void createChildren() override;
    void initInstance() override;

private:
    enum class State { LOCKED, AVAILABLE, COMPLETED };

    State currentState() const;
    void applyState(State state);
    void playAnimation(State state);

    CombatPtr _pveCombat;
    std::shared_ptr<const proto::main::dictionaryData::PvePoint> _point; ///< Null when the dictionary lacks it.
    State _state = State::LOCKED;
    std::shared_ptr<ui::RecordImage> _marker;
    std::shared_ptr<animation::AnimationContainer> _animation;
};

} // namespace game::screens
