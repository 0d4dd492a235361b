#pragma once

#include "proto/common.pb.h"

namespace proto {

/// What a command consists of; what its message lacks is the usual.
template <class Command>
struct Parts {
    template <class Other>
    static auto request() {
        if constexpr (requires { typename Other::Request; })
            return std::type_identity<typename Other::Request>();
        else
            return std::type_identity<common::EmptyResponse>();
    }
    template <class Other>
    static auto response() {
        if constexpr (requires { typename Other::Response; })
            return std::type_identity<typename Other::Response>();
        else
            return std::type_identity<common::DefaultResponse>();
    }
    using Request = typename decltype(request<Command>())::type;
    using Response = typename decltype(response<Command>())::type;
};

} // namespace proto
