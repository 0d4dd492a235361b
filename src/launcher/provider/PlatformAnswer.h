#pragma once

#include "corelib/Properties.h"
#include "launcher/provider/PlatformUser.h"

#include <vector>

namespace launcher {

/// What a social platform answered.
class PlatformAnswer {
public:
    static constexpr std::string_view SUCCEESS_STATUS = "success";
    static constexpr std::string_view CLOSED_STATUS = "closed";
    static constexpr std::string_view ALREADY_STATUS = "already";
    static constexpr std::string_view FALI_STATUS = "fail";
    static constexpr std::string_view PERMISSION_TYPE_WIDGET = "widget";
    static constexpr std::string_view PERMISSION_TYPE_NOTIFICATION = "notification";
    static constexpr std::string_view PERMISSION_TYPE_STREAM = "stream";

    corelib::Properties data;
    std::vector<PlatformUser> users; ///< Of a request for profiles; the one asked for comes first.
    std::string rawData;             ///< As the platform sent it.

    std::string toString() const;
};

class PlatformErrorAnswer : public PlatformAnswer {
public:
    std::string errorCode = "0";
    std::string name = "NO_NAME_ERROR";
    std::string errorDescription = "NO_ERROR_DESCRIPTION";
};

} // namespace launcher
