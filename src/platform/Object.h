#pragma once

#include <memory>
#include <string_view>
#include <utility>

namespace platform {

template <class Signature>
class Callback;
class Object;

/// What `Object::whileAlive()` gives: it becomes whatever callback is asked for.
template <class Function>
struct OwnedFunction {
    const Object* owner;
    Function function;

    template <class Signature>
    operator Callback<Signature>() && {
        return {owner, std::move(function)};
    }
};

/// Base of everything that lives for a while and is called back: managers, views, services.
///
/// Objects are made by `create<T>()` alone. Their life in the program ends with `dispose()`; the memory goes when the
/// last holder lets go. A disposed object stays callable and does nothing.
class Object : public std::enable_shared_from_this<Object> {
public:
    virtual ~Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    /// Ends the object's life; acts once, however often it is called.
    void dispose() {
        if (std::exchange(_isDisposed, true))
            return;
        auto self = weak_from_this().lock(); // Whoever holds us may let go inside destroy().
        destroy();
    }
    bool isDisposed() const { return _isDisposed; }

    /// A callback of ours, for lambdas of more than a line: `addEventListener(TRIGGERED, whileAlive([this] { … }))`.
    template <class Function>
    OwnedFunction<Function> whileAlive(Function function) const {
        return {this, std::move(function)};
    }

    /// The name of the class without its namespaces: log tags, program names and texture ids are made from it.
    virtual std::string_view className() const { return "Object"; }

protected:
    Object() = default;

    /// Builds the object; virtual calls and callbacks to `this` are safe from here on, not in the constructor.
    virtual void initInstance() {}
    /// Gives back what the object holds. Subclasses call their base's last.
    virtual void destroy() {}

private:
    bool _isDisposed = false;

    template <class T, class... Args>
    friend std::shared_ptr<T> create(Args&&... args);
};

/// `shortClassName<game::ui::GameButton>()` is "GameButton".
template <class T>
constexpr std::string_view shortClassName() {
    std::string_view name = __PRETTY_FUNCTION__;
    name = name.substr(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]<"));
    const auto scope = name.rfind("::");
    return scope == std::string_view::npos ? name : name.substr(scope + 2);
}

namespace detail {

// Opens the protected constructor of T to create() and to nobody else.
template <class T>
struct Created final : T {
    template <class... Args>
    explicit Created(Args&&... args) : T(std::forward<Args>(args)...) {}
    std::string_view className() const override { return shortClassName<T>(); }
};

} // namespace detail

/// Makes a complete object: constructor, then `initInstance()` of the most derived class.
template <class T, class... Args>
std::shared_ptr<T> create(Args&&... args) {
    auto object = std::make_shared<detail::Created<T>>(std::forward<Args>(args)...);
    static_cast<Object&>(*object).initInstance();
    return object;
}

} // namespace platform
