#pragma once

#include <nlohmann/json.hpp>

#include <cmath>

namespace sandbox::content {

/// Readers take the order of states from the file.
using Json = nlohmann::ordered_json;

inline double rounded(double value) {
    const double result = std::round(value * 100000) / 100000;
    return result == 0 ? 0 : result; // No "-0.0".
}

/// Exports leave out what has its usual value.
inline void set(Json& object, const char* name, double value, double usual) {
    if (rounded(value) != usual)
        object[name] = rounded(value);
}

} // namespace sandbox::content
