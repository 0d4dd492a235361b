#pragma once

#include "game/combat/speech/EmotionTimeTracker.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

/// The emotions that the player may send, on a plate that can be scrolled. After each he has to wait a little, and
/// longer after too many.
class CombatEmotionsList : public toolkit::SimpleGroup {
public:
    /// One was sent.
    static constexpr std::string_view CLOSE = "close";
    using Sent = platform::Callback<void(int emotionId)>;

protected:
    explicit CombatEmotionsList(Sent sent) : _sent(std::move(sent)) {}
    void createChildren() override;

private:
    void addEmotions();
    void send(int emotionId);
    void startCooldown(double seconds);

    Sent _sent;
    std::shared_ptr<toolkit::HorizontalGroup> _emotionsGroup;
    EmotionTimeTracker _emotionTimeTracker;
    bool _isChatInCooldown = false;
};

} // namespace game::combat
