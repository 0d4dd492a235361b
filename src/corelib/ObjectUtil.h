#pragma once

#include "corelib/Properties.h"

namespace corelib {

/// Printing, flattening and joining of plain objects.
class ObjectUtil {
public:
    /// `prefix` name `assignment` value, entries joined by the separator: "a: 1, b: 2".
    static std::string objectToString(
        const Properties& object, std::string_view prefix, std::string_view assignment, std::string_view separator);
    /// {cpu: {cores: 4}} under the prefix "hardware" adds "hardware.cpu.cores" to the target; lists stay whole.
    static void objectToOneDimensionObject(const Properties& source, Properties& target, std::string_view prefix);
    /// What the object has already is replaced.
    static void appendPropertiesToObject(Properties& object, const Properties& additional);
};

} // namespace corelib
