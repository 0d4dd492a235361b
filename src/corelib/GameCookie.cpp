#include "corelib/GameCookie.h"

#include "corelib/Logger.h"
#include "platform/LocalStore.h"

#include <nlohmann/json.hpp>

namespace corelib {

void GameCookie::setValue(std::string_view key, const Value& value, std::string_view scope, Flush flush) {
    auto& store = platform::LocalStore::getInstance();
    store.set(scope, key, value.toJson());
    if (flush == Flush::NOW && !store.flush(scope))
        Logger::logError(LogSource::ofClass<GameCookie>(), "The settings can't be written: " + std::string(scope));
}

Value GameCookie::getObject(std::string_view key, std::string_view scope) {
    const auto* stored = platform::LocalStore::getInstance().find(scope, key);
    return stored ? Value::fromJson(*stored) : Value();
}

bool GameCookie::getBoolean(std::string_view key, std::string_view scope, bool defaultValue) {
    const auto value = getObject(key, scope);
    return value.boolean() ? *value.boolean() : defaultValue;
}

double GameCookie::getNumber(std::string_view key, std::string_view scope, double defaultValue) {
    const auto value = getObject(key, scope);
    return value.number() ? *value.number() : defaultValue;
}

std::string GameCookie::getString(std::string_view key, std::string_view scope, std::string defaultValue) {
    const auto value = getObject(key, scope);
    return value.text() ? *value.text() : std::move(defaultValue);
}

void GameCookie::setSet(std::string_view key, const Set& value, std::string_view scope, Flush flush) {
    setValue(key, Value::List(value.texts().begin(), value.texts().end()), scope, flush);
}

Set GameCookie::getSet(std::string_view key, std::string_view scope) {
    Set set;
    const auto value = getObject(key, scope);
    if (const auto* items = value.list())
        for (const auto& item : *items)
            set.add(item);
    return set;
}

} // namespace corelib
