#include "sandbox/game/Ledger.h"

#include "proto/Dictionary.h"
#include "proto/dictionary_records.pb.h"
#include "proto/main.pb.h"
#include "proto/rating.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>

namespace sandbox::game {

namespace {

namespace main = proto::main;
using proto::common::Resources;
using Kind = proto::common::reward::Id;

} // namespace

Ledger::~Ledger() {
    const auto tell = [&](int eventId, const Message& event) {
        _server.tell(_player.id, main::ModId::MODULE_ID, eventId, &event);
    };
    if (_isBalanceChanged) {
        main::BalanceChangedEvent event;
        event.mutable_new_balance()->Add(_player.balance.begin(), _player.balance.end());
        tell(main::EventIds::BALANCE_CHANGED, event);
    }
    if (!_changedTriggers.empty()) {
        main::TriggerValuesChangedEvent event;
        for (const int id : _changedTriggers) {
            auto& value = *event.add_new_values();
            value.set_trigger_id(id);
            value.set_value(_player.triggers[id]);
        }
        tell(main::EventIds::TRIGGER_VALUES_CHANGED, event);
    }
    if (_isLevelChanged) {
        main::SkillCacheChangedEvent event;
        fillSkills(_player, *event.mutable_skill_cache_info());
        tell(main::EventIds::SKILL_CACHE_CHANGED, event);
    }
    if (!_openedContent.empty()) {
        main::ContentUnlockedEvent event;
        event.mutable_content_ids()->Add(_openedContent.begin(), _openedContent.end());
        tell(main::EventIds::CONTENT_UNLOCKED, event);
    }
    if (_isRatingChanged) {
        proto::rating::UserRatingChangedEvent event;
        event.set_rating(uint32_t(_player.rating));
        _server.tell(_player.id, proto::rating::ModId::MODULE_ID, proto::rating::EventIds::USER_RATING_CHANGED, &event);
    }
}

void Ledger::give(const Rewards& rewards) {
    for (const auto& reward : rewards) {
        if (reward.reward_id() == Kind::RESOURCES) {
            for (int i = 0; i < reward.params_size(); ++i)
                giveResource(i + 1, reward.params(i));
        } else if (reward.reward_id() == Kind::GIVE_RATING_POINTS && reward.params_size() > 0) {
            _player.rating = std::max(0, _player.rating + reward.params(0));
            _isRatingChanged = true;
        }
    }
}

void Ledger::giveResource(int id, int amount) {
    if (amount == 0)
        return;
    _player.balance.resize(std::max(_player.balance.size(), size_t(id)));
    _player.balance[size_t(id) - 1] += amount;
    _isBalanceChanged = true;
    if (id == Resources::EXPERIENCE) {
        addToTrigger(Trigger::EXPERIENCE, amount);
        reachLevels();
    }
}

int Ledger::trigger(int id) const {
    const auto found = _player.triggers.find(id);
    return found == _player.triggers.end() ? 0 : found->second;
}

void Ledger::setTrigger(int id, int value) {
    if (trigger(id) == value)
        return;
    _player.triggers[id] = value;
    _changedTriggers.insert(id);
}

bool Ledger::areMet(const Restrictions& restrictions) const {
    return std::ranges::all_of(restrictions, [&](const auto& each) {
        const int value = trigger(each.trigger_id());
        return (!each.has_lower_bound() || value >= each.lower_bound()) &&
               (!each.has_upper_bound() || value <= each.upper_bound());
    });
}

void Ledger::reachLevels() {
    for (;;) {
        const auto next = _server.dictionary()->userLevels.find(_player.level + 1);
        if (!next || !areMet(next->restrictions()))
            return;
        ++_player.level;
        _player.skills[0] = _player.level;
        _isLevelChanged = true;
        setTrigger(Trigger::LEVEL, _player.level);
        openContent();
        give(next->rewards());
    }
}

void Ledger::openContent() {
    const auto dictionary = _server.dictionary();
    std::erase_if(_player.contentLock, [&](int id) {
        const auto lock = dictionary->contentLocks.find(id);
        const bool isOpen = !lock || areMet(lock->restrictions());
        if (isOpen)
            _openedContent.insert(id);
        return isOpen;
    });
}

} // namespace sandbox::game
