#pragma once

#include "display/FrameClock.h"
#include "platform/Callback.h"
#include "platform/Numbers.h"

#include <memory>
#include <tuple>
#include <type_traits>
#include <vector>

namespace display {

/// Moves properties of one object from what they are to what they shall be. Made by `FrameClock::tween()`.
///
/// The start values are read when the delay has run out, so several tweens may wait for one property. Whole-numbered
/// properties get the fraction cut at each step. The target is held weakly: with its life ends the tween, silently.
class Tween final : public ClockEntry {
public:
    Tween(platform::Object* target, double seconds, Transition transition);

    /// Any property through its getter and setter, or through two functions: `animate(&Bar::fill, &Bar::setFill, 1)`.
    template <class Getter, class Setter>
    Tween& animate(Getter getter, Setter setter, double end) {
        if constexpr (std::is_member_function_pointer_v<Setter>) {
            auto* object = &dynamic_cast<typename platform::detail::MethodTraits<Setter>::Class&>(*_target);
            return add(std::make_unique<MethodProperty<std::remove_pointer_t<decltype(object)>, Getter, Setter>>(
                           object, getter, setter),
                end);
        } else {
            return add(std::make_unique<FunctionProperty<Getter, Setter>>(std::move(getter), std::move(setter)), end);
        }
    }

    // The usual ones of a display object.
    Tween& moveTo(double x, double y);
    Tween& fadeTo(double alpha);
    Tween& scaleTo(double scale);
    Tween& rotateTo(double radians);

    Tween& delay(double seconds);
    /// How often it runs in all; 0 = without end.
    Tween& repeat(int count, double pauseSeconds = 0);
    /// Every second run goes backward.
    Tween& reverse();

    Tween& onStart(platform::Callback<void()> handler);
    Tween& onUpdate(platform::Callback<void()> handler);
    Tween& onRepeat(platform::Callback<void()> handler);
    /// Called when the tween has left the clock already.
    Tween& onComplete(platform::Callback<void()> handler);

private:
    struct Property {
        double start = 0;
        double end = 0;

        virtual ~Property() = default;
        virtual double get() const = 0;
        virtual void set(double value) = 0;
    };

    template <class Value>
    static Value as(double value) {
        if constexpr (std::is_integral_v<Value>)
            return static_cast<Value>(platform::toInt(value));
        else
            return static_cast<Value>(value);
    }

    template <class Object, class Getter, class Setter>
    struct MethodProperty final : Property {
        using Value =
            std::remove_cvref_t<std::tuple_element_t<0, typename platform::detail::MethodTraits<Setter>::Arguments>>;
        Object* object;
        Getter getter;
        Setter setter;

        MethodProperty(Object* o, Getter g, Setter s) : object(o), getter(g), setter(s) {}
        double get() const override { return static_cast<double>((object->*getter)()); }
        void set(double value) override { (object->*setter)(as<Value>(value)); }
    };

    template <class Getter, class Setter>
    struct FunctionProperty final : Property {
        Getter getter;
        Setter setter;

        FunctionProperty(Getter g, Setter s) : getter(std::move(g)), setter(std::move(s)) {}
        double get() const override { return static_cast<double>(getter()); }
        void set(double value) override { setter(value); }
    };

    void advance(double seconds) override;
    const platform::Object* tweenTarget() const override { return _target; }
    void start();
    void step(double ratio);
    Tween& add(std::unique_ptr<Property> property, double end);

    platform::Object* _target; // Followed only while its holder lives.
    std::weak_ptr<platform::Object> _holder;
    Transition _transition;
    std::vector<std::unique_ptr<Property>> _properties;
    double _seconds;
    double _pause = 0;
    double _elapsed = 0;
    double _begin = 0; // Of the present run.
    int _runs = 1;
    int _run = 0;
    bool _isReversing = false;
    platform::Callback<void()> _onStart;
    platform::Callback<void()> _onUpdate;
    platform::Callback<void()> _onRepeat;
    platform::Callback<void()> _onComplete;
};

} // namespace display
