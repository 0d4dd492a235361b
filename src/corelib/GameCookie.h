#pragma once

#include "corelib/Properties.h"
#include "corelib/Set.h"

namespace corelib {

/// Settings and marks that outlive the program, in named scopes. A value of another kind than asked for counts as
/// missing: nothing is converted.
class GameCookie {
public:
    static constexpr std::string_view SCOPE_COMMON = "common";
    static constexpr std::string_view SCOPE_SETTINGS = "settings";
    static constexpr std::string_view SCOPE_AUTH = "auth";
    static constexpr std::string_view SCOPE_BILLING = "billing";

    /// Seen at once by everybody. On the disk now, or with the next flush of its scope, in the background and at the
    /// end.
    enum class Flush { LATER, NOW };

    static void setValue(
        std::string_view key, const Value& value, std::string_view scope = SCOPE_COMMON, Flush flush = Flush::LATER);
    /// Nothing when there is none.
    static Value getObject(std::string_view key, std::string_view scope = SCOPE_COMMON);
    static bool getBoolean(std::string_view key, std::string_view scope = SCOPE_COMMON, bool defaultValue = false);
    static double getNumber(std::string_view key, std::string_view scope = SCOPE_COMMON, double defaultValue = 0);
    static std::string getString(
        std::string_view key, std::string_view scope = SCOPE_COMMON, std::string defaultValue = "");

    /// The texts of a set; numbers come back as texts.
    static void setSet(
        std::string_view key, const Set& value, std::string_view scope = SCOPE_COMMON, Flush flush = Flush::LATER);
    static Set getSet(std::string_view key, std::string_view scope = SCOPE_COMMON);
};

} // namespace corelib
