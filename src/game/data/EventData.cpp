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
    _type = dic().getEventType(_event.event_id());
    _template = _type ? dic().getEventTemplate(_type->default_template_id()) : nullptr;
}

bool EventData::isEventUrgent() const {
    constexpr int NOT_URGENT = 1;
    return _type && !(_type->flags() & NOT_URGENT);
}

} // namespace game::data
