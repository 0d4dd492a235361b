#pragma once

#include <nlohmann/json_fwd.hpp>

#include <map>
#include <string>
#include <string_view>

namespace platform {

/// Small facts that outlive the program: named scopes, each a flat map in a file of its own that only its owner can
/// read. What is written is seen at once and reaches the disk with `flush()`.
class LocalStore {
public:
    static LocalStore& getInstance();

    /// Null when the key was never written; the values are plain JSON values and are never converted.
    const nlohmann::json* find(std::string_view scope, std::string_view key);
    void set(std::string_view scope, std::string_view key, nlohmann::json value);
    void remove(std::string_view scope, std::string_view key);
    void clear(std::string_view scope);

    /// False when the disk refused; the scope stays to be flushed.
    bool flush(std::string_view scope);
    void flushAll();
    /// Forgets what is in memory: the next access reads the files again.
    void reload();

private:
    struct Scope;
    LocalStore();
    ~LocalStore();
    Scope& scope(std::string_view name);

    std::map<std::string, Scope, std::less<>> _scopes;
};

} // namespace platform
