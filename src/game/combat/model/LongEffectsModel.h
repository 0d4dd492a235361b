#pragma once

#include "platform/Events.h"
#include "proto/combat.pb.h"

#include <map>
#include <memory>
#include <vector>

namespace game::combat {

/// The effects that lie on one duelist, as they are shown. Each is one object for as long as it lasts, and its
/// `turns_left` goes down in it.
class LongEffectsModel : public platform::EventDispatcher {
public:
    using Effect = std::shared_ptr<const proto::combat::LongEffect>;
    using Effects = std::vector<Effect>;

    static constexpr std::string_view EFFECTS_ADDED = "effectsAdded";     ///< With `Effects`.
    static constexpr std::string_view EFFECTS_REMOVED = "effectsRemoved"; ///< With `std::vector<int>`, their ids.
    static constexpr std::string_view EFFECT_CHANGED = "effectChanged";   ///< With the `Effect`.

    /// In the order of their coming, without those that are never shown.
    const Effects& effects() const { return _effects; }
    Effect getEffectById(int longEffectId) const;

    void addLongEffects(const google::protobuf::RepeatedPtrField<proto::combat::LongEffect>& added);
    void removeLongEffects(const google::protobuf::RepeatedField<int>& ids);
    void changeLongEffect(const proto::combat::LongEffect& change);
    void takeOver(const LongEffectsModel& truth);

protected:
    explicit LongEffectsModel(const google::protobuf::RepeatedPtrField<proto::combat::LongEffect>& effects);

private:
    Effects _effects;
    std::map<int, std::shared_ptr<proto::combat::LongEffect>> _allEffectsById;
};

} // namespace game::combat
