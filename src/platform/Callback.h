#pragma once

#include "platform/Object.h"

#include <functional>
#include <memory>
#include <stdexcept>
#include <tuple>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace platform {

template <class Signature>
class Callback;

namespace detail {

// Hands an argument on; a handler may name a subclass of what the sender announces (`void onTouch(TouchEvent&)`).
template <class Taken, class Given>
decltype(auto) passAs(Given& given) {
    if constexpr (std::is_convertible_v<Given&, Taken>)
        return static_cast<Taken>(given);
    else if constexpr (std::is_reference_v<Taken>)
        return dynamic_cast<Taken>(given);
    else
        return static_cast<Taken>(std::move(given));
}

template <class Function>
struct MethodTraits;
template <class R, class C, class... Taken>
struct MethodTraits<R (C::*)(Taken...)> {
    using Class = C;
    using Arguments = std::tuple<Taken...>;
};
template <class R, class C, class... Taken>
struct MethodTraits<R (C::*)(Taken...) const> {
    using Class = const C;
    using Arguments = std::tuple<Taken...>;
};

/// Lambdas with parameters of their own choice may name subclasses too.
template <class Function>
concept HasOwnParameters = requires {
    &Function::operator();
};

template <class Function, class... Args>
concept Handles =
    std::is_invocable_v<Function&, Args...> || std::is_invocable_v<Function&> || HasOwnParameters<Function>;

template <class Parameters, class Function, class Offered, size_t... I>
decltype(auto) callWithOwnParameters(Function& function, [[maybe_unused]] Offered offered, std::index_sequence<I...>) {
    return function(passAs<std::tuple_element_t<I, Parameters>>(std::get<I>(offered))...);
}

} // namespace detail

/// The one type for handlers.
///
/// Made from an owner and a method, `{this, &ShopScreen::close}`, or an owner and a lambda; one of more than a line
/// reads better as `whileAlive([this] { … })`. A method may take fewer arguments than it is offered. Two callbacks are
/// equal when owner and method are the same; one made from a lambda equals only its own copies. The owner is held
/// weakly: once it is disposed or gone, the callback does nothing and returns a default value. Without an owner it
/// lives as long as its holder.
template <class R, class... Args>
class Callback<R(Args...)> {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class Owner, class Method>
    requires std::is_member_function_pointer_v<Method> Callback(Owner* owner, Method method)
        : Callback(owner, std::make_shared<MethodTarget<Owner, Method>>(owner, method)) {}

    template <class Owner, class Function>
    requires(!std::is_member_function_pointer_v<Function> && detail::Handles<Function, Args...>)
        Callback(Owner* owner, Function function)
        : Callback(owner, std::make_shared<FunctionTarget<Function>>(std::move(function))) {}

    template <class Function>
    requires(!std::is_same_v<std::remove_cvref_t<Function>, Callback> && detail::Handles<Function, Args...>)
        Callback(Function function)
        : _target(std::make_shared<FunctionTarget<Function>>(std::move(function))) {}

    explicit operator bool() const { return _target != nullptr; }

    /// False once the owner's life has ended: lists drop such entries.
    bool isAlive() const { return _target && (!_hasOwner || liveOwner()); }
    /// The owner while it lives, otherwise null.
    std::shared_ptr<Object> owner() const { return liveOwner(); }

    R operator()(Args... args) const {
        if (!_target)
            return R();
        const auto target = _target; // The handler may replace or clear the very callback that runs.
        if (!_hasOwner)
            return target->call(args...);
        const auto owner = liveOwner();
        return owner ? target->call(args...) : R();
    }

    friend bool operator==(const Callback& a, const Callback& b) {
        if (a._target == b._target)
            return true;
        return a._target && b._target && a._target->equals(*b._target);
    }

private:
    struct Target {
        virtual ~Target() = default;
        virtual R call(Args&... args) const = 0;
        virtual bool equals(const Target&) const { return false; }
    };

    template <class Owner, class Method>
    struct MethodTarget final : Target {
        using Traits = detail::MethodTraits<Method>;
        Owner* owner;
        Method method;

        MethodTarget(Owner* o, Method m) : owner(o), method(m) {}
        R call(Args&... args) const override {
            return callWith(std::forward_as_tuple(args...),
                std::make_index_sequence<std::tuple_size_v<typename Traits::Arguments>>());
        }
        bool equals(const Target& other) const override {
            const auto* same = dynamic_cast<const MethodTarget*>(&other);
            return same && same->owner == owner && same->method == method;
        }

    private:
        template <class Offered, size_t... I>
        R callWith([[maybe_unused]] Offered offered, std::index_sequence<I...>) const {
            return static_cast<R>((owner->*method)(
                detail::passAs<std::tuple_element_t<I, typename Traits::Arguments>>(std::get<I>(offered))...));
        }
    };

    template <class Function>
    struct FunctionTarget final : Target {
        mutable Function function;

        explicit FunctionTarget(Function f) : function(std::move(f)) {}
        R call(Args&... args) const override {
            if constexpr (std::is_invocable_v<Function&, Args...>)
                return static_cast<R>(function(static_cast<Args>(args)...));
            else if constexpr (std::is_invocable_v<Function&>)
                return static_cast<R>(function());
            else {
                using Parameters = typename detail::MethodTraits<decltype(&Function::operator())>::Arguments;
                return static_cast<R>(detail::callWithOwnParameters<Parameters>(function,
                    std::forward_as_tuple(args...), std::make_index_sequence<std::tuple_size_v<Parameters>>()));
            }
        }
    };

    Callback(const Object* owner, std::shared_ptr<const Target> target)
        : _target(std::move(target)), _owner(owner->weak_from_this()), _hasOwner(true) {
        if (_owner.expired())
            throw std::logic_error("A callback was made in a constructor; initInstance() is the place for it");
    }

    std::shared_ptr<Object> liveOwner() const {
        auto owner = std::const_pointer_cast<Object>(_owner.lock());
        return owner && !owner->isDisposed() ? owner : nullptr;
    }

    std::shared_ptr<const Target> _target;
    std::weak_ptr<const Object> _owner;
    bool _hasOwner = false;
};

} // namespace platform
