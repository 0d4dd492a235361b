#pragma once

#include "corelib/ServerTime.h"
#include "proto/events.pb.h"

#include <memory>

namespace proto::main::dictionaryData {
class EventTemplate;
class EventType;
} // namespace proto::main::dictionaryData

namespace game::data {

/// Something that happened to the player, to be shown once.
class EventData {
public:
    using Message = proto::events::getUserEvents::response::UserEvent;

    explicit EventData(const Message& userEvent);

    const Message& userEvent() const { return _event; }
    int eventNum() const { return _event.event_num(); }
    int secondsLeft() const { return _expiration.countdown(); }
    /// Null for a kind that the dictionary lacks: it can't be shown.
    const std::shared_ptr<const proto::main::dictionaryData::EventType>& typeDic() const { return _type; }
    const std::shared_ptr<const proto::main::dictionaryData::EventTemplate>& templateDic() const { return _template; }
    /// The dictionary is another one.
    void updateDics();

    /// It does not wait until the player is on the main screen.
    bool isEventUrgent() const;
    bool isRead() const { return _event.flags() & READ; }
    void setAsRead() { _event.set_flags(_event.flags() | READ); }
    bool isRewardsTaken() const { return _event.flags() & REWARDS_TAKEN; }
    void setAsRewardTaken() { _event.set_flags(_event.flags() | REWARDS_TAKEN); }
    /// By `RewardsUtils::FLAG_...`.
    unsigned rewardTypes() const { return _rewardTypes; }

private:
    static constexpr int READ = 1;
    static constexpr int REWARDS_TAKEN = 4;

    Message _event;
    std::shared_ptr<const proto::main::dictionaryData::EventType> _type;
    std::shared_ptr<const proto::main::dictionaryData::EventTemplate> _template;
    unsigned _rewardTypes;
    corelib::CountdownData _expiration;
};

} // namespace game::data
