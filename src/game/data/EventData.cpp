#include "game/data/EventData.h"

#include "game/data/RewardsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/events.pb.h"

namespace game::data {

EventData::EventData(const Message& userEvent)
    : _event(userEvent), _rewardTypes(RewardsUtils::determineFlagsOfRewards(userEvent.rewards())),
      _expiration(userEvent.expiration_backtimer()) {
    updateDics();
}

void EventData::updateDics() {
    const auto type = dic().getEventType(_event.event_id());
    const auto words = type ? dic().getEventTemplate(type->default_template_id()) : nullptr;
    if (_template && !words)
        return; // What is being shown keeps the words that it has.
    _type = type;
    _template = words;
}

bool EventData::isEventUrgent() const {
    constexpr int NOT_URGENT = 1;
    return _type && !(_type->flags() & NOT_URGENT);
}

} // namespace game::data
