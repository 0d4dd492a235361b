#pragma once

#include <exception>
#include <functional>
#include <string>

namespace platform {

/// What is known of an error that escaped from a handler.
struct EscapedError {
    std::string name; ///< The kind: "Error", "std::out_of_range".
    std::string message;
    std::string stack; ///< One "at Name()" a line, the place of the throw first; may be empty.
};

/// The one place where errors of handlers end. Everything that the loop, a dispatcher or a clock calls runs inside it,
/// so that the rest of the list still runs.
class Guard {
public:
    using Reporter = std::function<void(const EscapedError&)>;

    /// Who hears of escaped errors. Looked up at each error, since the game replaces the launcher's.
    static void setReporter(Reporter reporter);
    static void report(std::exception_ptr error) noexcept;
    /// For those who catch an error themselves and want to tell of it.
    static EscapedError describe(std::exception_ptr error);
    static void report(const EscapedError& error) noexcept;

    /// Runs the function; false when an error escaped from it.
    template <class Function>
    static bool run(Function&& function) noexcept {
        try {
            function();
            return true;
        } catch (...) {
            report(std::current_exception());
            return false;
        }
    }
};

} // namespace platform
