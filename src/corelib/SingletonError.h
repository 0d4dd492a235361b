#pragma once

#include "platform/Error.h"

namespace corelib {

/// Somebody made a second one of what exists once.
class SingletonError : public platform::Error {
public:
    explicit SingletonError(std::source_location place = std::source_location::current())
        : Error("This is Singleton. Use getInstance() method.", place) {}

    std::string name() const override { return "SingletonError"; }
};

} // namespace corelib
