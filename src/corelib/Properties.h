#pragma once

#include <nlohmann/json_fwd.hpp>

#include <concepts>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace corelib {

class Properties;

/// A plain value: nothing, a Boolean, a number, a text, a list or an object of such values.
class Value {
public:
    using List = std::vector<Value>;

    Value() = default;
    Value(std::nullptr_t) {}
    template <std::same_as<bool> Boolean>
    Value(Boolean value) : _value(value) {}
    template <class Number>
    requires(std::is_arithmetic_v<Number> && !std::is_same_v<Number, bool>) Value(Number value)
        : _value(static_cast<double>(value)) {}
    Value(const char* text) : _value(std::string(text)) {}
    Value(std::string_view text) : _value(std::string(text)) {}
    Value(std::string text) : _value(std::move(text)) {}
    Value(List list) : _value(std::move(list)) {}
    Value(Properties object);

    bool isNone() const { return std::holds_alternative<std::monostate>(_value); }
    /// Null when the value is of another kind: nothing is ever converted.
    const bool* boolean() const { return std::get_if<bool>(&_value); }
    const double* number() const { return std::get_if<double>(&_value); }
    const std::string* text() const { return std::get_if<std::string>(&_value); }
    const List* list() const { return std::get_if<List>(&_value); }
    const Properties* object() const;

    /// 5, 1.5, true, null, text as it stands; lists and objects as JSON.
    std::string toString() const;

    nlohmann::ordered_json toJson() const;
    static Value fromJson(const nlohmann::ordered_json& json);
    /// Nothing when the text is not JSON.
    static std::optional<Value> parseJson(std::string_view text);
    /// On one line.
    std::string toJsonText() const;

    friend bool operator==(const Value& a, const Value& b);

private:
    std::variant<std::monostate, bool, double, std::string, List, std::shared_ptr<const Properties>> _value;
};

/// A plain object: names and values in the order of their adding.
class Properties {
public:
    using Pair = std::pair<std::string, Value>;

    Properties() = default;
    Properties(std::initializer_list<Pair> pairs);

    /// Null when there is none of that name.
    const Value* find(std::string_view name) const;
    /// The value's text form; empty when there is none.
    std::string text(std::string_view name) const;
    /// Replaces in place what stands under that name.
    void set(std::string_view name, Value value);
    bool remove(std::string_view name);

    size_t size() const { return _pairs.size(); }
    bool isEmpty() const { return _pairs.empty(); }
    auto begin() const { return _pairs.begin(); }
    auto end() const { return _pairs.end(); }

    friend bool operator==(const Properties&, const Properties&) = default;

private:
    std::vector<Pair> _pairs;
};

} // namespace corelib
