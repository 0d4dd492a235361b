#include "game/managers/TriggersManager.h"

#include "corelib/Properties.h"
#include "game/managers/UserProperties.h"
#include "proto/main.pb.h"

#include <algorithm>

namespace game::managers {

namespace main = proto::main;

namespace {

constexpr int MAIN = main::ModId::MODULE_ID;

constexpr std::pair<const char*, int> TRIGGERS_FOR_LOGGING[] = {
    {"campaign_id", TriggerConsts::CAMPAIGN_ID},
    {"days_in_game", TriggerConsts::DAYS_IN_GAME},
    {"combat_total_count", TriggerConsts::COMBAT_TOTAL_COUNT},
    {"combat_win_count", TriggerConsts::COMBAT_WIN_COUNT},
    {"combat_win_series_max", TriggerConsts::COMBAT_WIN_SERIES_MAX},
    {"money_spent", TriggerConsts::MONEY_SPENT},
    {"tournament_attempts_completed", TriggerConsts::TOURNAMENT_ATTEMPTS_COMPLETED},
    {"registration_timestamp", TriggerConsts::REGISTRATION_TIMESTAMP},
    {"a_b_test_number", TriggerConsts::A_B_TEST_NUMBER},
};

// Above 0 once an account of that platform has been merged into this one.
constexpr std::pair<const char*, int> MERGED_PLATFORMS[] = {
    {"platform_1", 1031},
    {"platform_2", 1032},
    {"platform_3", 1033},
    {"platform_4", 1034},
    {"platform_5", 1035},
    {"platform_6", 1036},
    {"platform_7", 1037},
};

// Where an id comes twice, the first counts.
TriggersManager::Values valuesOf(const TriggersManager::TriggerList& list) {
    TriggersManager::Values values;
    for (const auto& trigger : list)
        values.emplace(trigger.trigger_id(), trigger.value());
    return values;
}

} // namespace

TriggersManager& TriggersManager::getInstance() {
    static const auto instance = platform::create<TriggersManager>();
    return *instance;
}

void TriggersManager::initInstance() {
    GameManager::initInstance();
    UserProperties::addPart({this, &TriggersManager::getPropertiesForLogging});
}

void TriggersManager::handleInit() {
    listenToServer(MAIN, main::EventIds::TRIGGER_VALUES_CHANGED, {this, &TriggersManager::handleValuesChanged});
    completeInit();
}

void TriggersManager::handleDeinit() {
    _triggerValuesById.clear(); // The next session may be somebody else's.
}

int TriggersManager::getTriggerValue(int triggerId) const {
    const auto found = _triggerValuesById.find(triggerId);
    return found == _triggerValuesById.end() ? 0 : found->second;
}

void TriggersManager::setTriggerValue(int triggerId, int newValue) {
    if (getTriggerValue(triggerId) == newValue)
        return;
    _triggerValuesById[triggerId] = newValue;
    deliverChanges();
}

bool TriggersManager::checkRestriction(const proto::common::Restriction& restriction) const {
    const int value = getTriggerValue(restriction.trigger_id());
    return (!restriction.has_lower_bound() || value >= restriction.lower_bound()) &&
           (!restriction.has_upper_bound() || value <= restriction.upper_bound());
}

bool TriggersManager::checkRestrictions(const Restrictions& restrictions) const {
    return std::ranges::all_of(restrictions, [this](const auto& each) { return checkRestriction(each); });
}

void TriggersManager::setTriggerValues(const TriggerList& triggerValues) {
    const Values values = valuesOf(triggerValues);
    if (std::exchange(_triggerValuesById, values) != values)
        deliverChanges();
}

void TriggersManager::handleValuesChanged(const main::TriggerValuesChangedEvent& event) {
    mergeValues(valuesOf(event.new_values()));
}

void TriggersManager::mergeValues(const Values& values) {
    for (const auto& [triggerId, value] : values)
        _triggerValuesById[triggerId] = value;
    deliverChanges();
}

void TriggersManager::deliverChanges() {
    raise(TRIGGERS_CHANGED);
    UserProperties::send(getPropertiesForLogging());
}

void TriggersManager::requestGetTriggerValues() {
    requestGetTriggerValuesForUser(_userId, {this, &TriggersManager::mergeValues});
}

void TriggersManager::requestGetTriggerValuesForUser(int userId, platform::Callback<void(const Values&)> callback) {
    main::getTriggerValues::Request request;
    request.set_user_id(userId);
    ServerRequester::ask<main::getTriggerValues>(request,
        {this, [callback](main::getTriggerValues::Response& answer) { callback(valuesOf(answer.trigger_values())); }},
        {}, {.isOptional = true});
}

corelib::Properties TriggersManager::getPropertiesForLogging() const {
    corelib::Properties properties;
    for (const auto& [name, triggerId] : TRIGGERS_FOR_LOGGING)
        properties.set(name, getTriggerValue(triggerId));
    corelib::Value::List platforms;
    for (const auto& [name, triggerId] : MERGED_PLATFORMS) {
        if (getTriggerValue(triggerId) > 0)
            platforms.emplace_back(name);
    }
    properties.set("platforms", platforms);
    return properties;
}

} // namespace game::managers
