#pragma once

#include "platform/Callback.h"

#include <any>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

class EventDispatcher;

/// A notice under a text type. Types are constants of the class that raises them. Senders with more to tell derive
/// from it, or send `data` of any type.
class Event {
public:
    explicit Event(std::string_view type, bool bubbles = false, std::any data = {})
        : _type(type), _data(std::move(data)), _bubbles(bubbles) {}
    virtual ~Event() = default;

    std::string_view type() const { return _type; }
    bool bubbles() const { return _bubbles; }
    /// Who raised it, and whose listener is running.
    EventDispatcher* target() const { return _target; }
    EventDispatcher* currentTarget() const { return _currentTarget; }

    /// The data that came along; null when there is none or it is of another type.
    template <class T>
    const T* data() const {
        return std::any_cast<T>(&_data);
    }

    /// The listeners of this object still hear it, those of its parents don't.
    void stopPropagation() { _isStopped = true; }
    /// Nobody hears it any more.
    void stopImmediatePropagation() { _isStopped = _isStoppedAtOnce = true; }
    void preventDefault() { _isDefaultPrevented = true; }
    bool isDefaultPrevented() const { return _isDefaultPrevented; }

private:
    friend class EventDispatcher;

    std::string _type;
    std::any _data;
    EventDispatcher* _target = nullptr;
    EventDispatcher* _currentTarget = nullptr;
    bool _bubbles;
    bool _isStopped = false;
    bool _isStoppedAtOnce = false;
    bool _isDefaultPrevented = false;
};

using EventHandler = Callback<void(Event&)>;

/// Tells listeners what happened. Lists run by priority, higher first, then in the order of adding; over a snapshot
/// that skips what was removed meanwhile. Every listener runs inside the guard.
class EventDispatcher : public Object {
public:
    /// The same handler is held once for a type; adding it again changes nothing.
    void addEventListener(std::string_view type, EventHandler handler, int priority = 0);
    void removeEventListener(std::string_view type, const EventHandler& handler);
    void removeEventListeners(std::string_view type);
    void removeEventListeners();
    bool hasEventListener(std::string_view type) const;

    /// False when a listener prevented the default.
    bool dispatchEvent(Event& event);
    bool dispatchEventWith(std::string_view type, bool bubbles = false, std::any data = {});
    /// Along a road that was fixed earlier, the first being the target: a touch goes where it began.
    static bool dispatchAlong(const std::vector<std::shared_ptr<EventDispatcher>>& road, Event& event);

protected:
    void destroy() override { removeEventListeners(); }
    /// For what is sent only to those who listen.
    virtual void listenerAdded(std::string_view) {}
    /// Where a bubbling event goes next.
    virtual EventDispatcher* eventParent() const { return nullptr; }

private:
    struct Listener {
        EventHandler handler;
        int priority;
        bool isRemoved = false;
    };
    using Listeners = std::vector<std::shared_ptr<Listener>>;
    struct TypeListeners {
        std::string type;
        std::shared_ptr<const Listeners> listeners; // Replaced at each change: a running dispatch keeps the old one.
    };

    const TypeListeners* find(std::string_view type) const;
    void invokeListeners(Event& event);

    std::vector<TypeListeners> _listeners;
};

} // namespace platform
