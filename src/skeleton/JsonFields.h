#pragma once

#include <nlohmann/json.hpp>

#include <string>
#include <string_view>

namespace skeleton {

/// Objects keep the order of their members: it is the order of states.
using Json = nlohmann::ordered_json;

/// Throws when the text is no JSON.
Json parseJson(std::string_view text);

// The members of an object as editors write them: missing ones have a default, numbers may be texts ("12"), missing
// numbers "NaN", and flags anything. Whatever is no object has no members.

const Json& member(const Json& object, std::string_view name);
/// The same when it holds others; else an empty one.
const Json& group(const Json& object, std::string_view name);
bool has(const Json& object, std::string_view name);
double number(const Json& object, std::string_view name, double missing = 0);
bool flag(const Json& object, std::string_view name, bool missing = false);
/// Empty when it is missing or no text.
const std::string& text(const Json& object, std::string_view name);

/// Always one that can be reckoned with.
double toNumber(const Json& value, double missing = 0);

} // namespace skeleton
