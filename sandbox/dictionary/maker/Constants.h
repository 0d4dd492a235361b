#pragma once

#include <optional>
#include <string_view>

namespace google::protobuf {
class FieldDescriptor;
}

namespace sandbox::dictionary {

/// Names that records use in place of numbers: those of the protocol's enumerations.
class Constants {
public:
    /// A value of the field: "RESOURCES" for a reward's kind, "FLAG_STACKABLE" for an item's flags.
    static std::optional<int> valueOf(const google::protobuf::FieldDescriptor& field, std::string_view name);
    /// A place in a list of amounts: "COINS", "US_ATTACK".
    static std::optional<int> placeOf(std::string_view name);
};

} // namespace sandbox::dictionary
