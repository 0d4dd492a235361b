#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace launcher {

/// A user of the social platform.
struct PlatformUser {
    std::string id;
    int gender = 0;
    std::string nick;
    std::string firstName;
    std::string lastName;
    double age = 0;
    std::string profileURL;
    std::string photoSmallURL;
    int hasMobile = 0;
    std::string photoMediumURL = {};
    std::string photoBigURL = {};
    std::string country = "country";
    std::optional<int64_t> birthday = {}; ///< Milliseconds since 1970.

    /// Without the birthday, which belongs to the profile that it came with.
    PlatformUser clone() const;
    std::string toString() const;
};

} // namespace launcher
