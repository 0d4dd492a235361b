#include "platform/LocalStore.h"

#include "platform/Files.h"

#include <nlohmann/json.hpp>

#include <cstdio>

namespace platform {

struct LocalStore::Scope {
    nlohmann::json values = nlohmann::json::object();
    bool isChanged = false;
};

namespace {

std::string pathOf(std::string_view scope) {
    return "store/" + std::string(scope) + ".json";
}

} // namespace

LocalStore::LocalStore() = default;
LocalStore::~LocalStore() = default;

LocalStore& LocalStore::getInstance() {
    static LocalStore instance;
    return instance;
}

LocalStore::Scope& LocalStore::scope(std::string_view name) {
    const auto known = _scopes.find(name);
    if (known != _scopes.end())
        return known->second;
    auto& scope = _scopes[std::string(name)];
    const std::string path = pathOf(name);
    auto values = nlohmann::json::parse(Files::read(FileRoot::SECRETS, path).value_or(""), nullptr, false);
    if (values.is_object()) {
        scope.values = std::move(values);
    } else if (Files::size(FileRoot::SECRETS, path) > 0) {
        // Damaged, or another user's: the scope begins empty, but an account's key may still be found in it.
        const std::string native = Files::nativePath(FileRoot::SECRETS, path);
        std::rename(native.c_str(), (native + ".damaged").c_str());
    }
    return scope;
}

const nlohmann::json* LocalStore::find(std::string_view scopeName, std::string_view key) {
    const auto& values = scope(scopeName).values;
    const auto found = values.find(std::string(key));
    return found == values.end() ? nullptr : &*found;
}

void LocalStore::set(std::string_view scopeName, std::string_view key, nlohmann::json value) {
    auto& target = scope(scopeName);
    auto& current = target.values[std::string(key)];
    if (current == value && current.type() == value.type())
        return;
    current = std::move(value);
    target.isChanged = true;
}

void LocalStore::remove(std::string_view scopeName, std::string_view key) {
    auto& target = scope(scopeName);
    target.isChanged |= target.values.erase(std::string(key)) > 0;
}

void LocalStore::clear(std::string_view scopeName) {
    auto& target = scope(scopeName);
    target.isChanged |= !target.values.empty();
    target.values = nlohmann::json::object();
}

bool LocalStore::flush(std::string_view scopeName) {
    auto& target = scope(scopeName);
    if (target.isChanged)
        target.isChanged = !Files::writeSecret(
            pathOf(scopeName), target.values.dump(1, '\t', false, nlohmann::json::error_handler_t::replace));
    return !target.isChanged;
}

void LocalStore::flushAll() {
    for (const auto& [name, scope] : _scopes)
        flush(name);
}

void LocalStore::reload() {
    _scopes.clear();
}

} // namespace platform
