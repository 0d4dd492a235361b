#pragma once

#include <functional>
#include <tuple>
#include <utility>

namespace corelib {

/// A call that waits for its moment with its last arguments at hand. Happens once.
template <class... Given>
class CallbackWithArguments {
public:
    CallbackWithArguments() = default;
    /// `function` takes what `applyAndDestroy` is given, then the bound arguments.
    template <class Function, class... Bound>
    explicit CallbackWithArguments(Function function, Bound... bound)
        : _call([function = std::move(function), ... bound = std::move(bound)](
                    Given... given) mutable { function(std::forward<Given>(given)..., bound...); }) {}

    void applyAndDestroy(Given... given) {
        if (const auto call = std::exchange(_call, nullptr))
            call(std::forward<Given>(given)...);
    }
    void destroy() { _call = nullptr; }

private:
    std::function<void(Given...)> _call;
};

} // namespace corelib
