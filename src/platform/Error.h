#pragma once

#include <source_location>
#include <stdexcept>
#include <string>

namespace platform {

/// An error of ours: it remembers where it was thrown, since reports are told apart by that.
class Error : public std::runtime_error {
public:
    explicit Error(const std::string& message, std::source_location place = std::source_location::current())
        : std::runtime_error(message), _place(place) {}

    /// Subclasses name their kind ("SingletonError").
    virtual std::string name() const { return "Error"; }
    const std::source_location& place() const { return _place; }

private:
    std::source_location _place;
};

} // namespace platform
