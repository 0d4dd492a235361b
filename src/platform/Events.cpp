#include "platform/Events.h"

#include "platform/Guard.h"

#include <algorithm>

namespace platform {

void EventDispatcher::addEventListener(std::string_view type, EventHandler handler, int priority) {
    if (isDisposed() || !handler)
        return;
    auto changed = std::make_shared<Listeners>();
    auto* known = const_cast<TypeListeners*>(find(type));
    if (known) {
        // Listeners whose owners have gone leave the list here: nobody else takes them out.
        for (const auto& listener : *known->listeners)
            if (listener->handler.isAlive())
                changed->push_back(listener);
        const auto isSame = [&](const auto& listener) { return listener->handler == handler; };
        if (std::any_of(changed->begin(), changed->end(), isSame))
            return;
    }
    const auto place = std::find_if(
        changed->begin(), changed->end(), [&](const auto& listener) { return listener->priority < priority; });
    changed->insert(place, std::make_shared<Listener>(Listener{std::move(handler), priority}));
    if (known)
        known->listeners = std::move(changed);
    else
        _listeners.push_back({std::string(type), std::move(changed)});
    listenerAdded(type);
}

void EventDispatcher::removeEventListener(std::string_view type, const EventHandler& handler) {
    auto* known = const_cast<TypeListeners*>(find(type));
    if (!known)
        return;
    auto changed = std::make_shared<Listeners>();
    for (const auto& listener : *known->listeners) {
        if (listener->handler == handler)
            listener->isRemoved = true;
        else
            changed->push_back(listener);
    }
    known->listeners = std::move(changed);
}

void EventDispatcher::removeEventListeners(std::string_view type) {
    const auto isOfType = [&](const TypeListeners& known) { return known.type == type; };
    for (const auto& known : _listeners)
        if (isOfType(known))
            for (const auto& listener : *known.listeners)
                listener->isRemoved = true;
    std::erase_if(_listeners, isOfType);
}

void EventDispatcher::removeEventListeners() {
    for (const auto& known : _listeners)
        for (const auto& listener : *known.listeners)
            listener->isRemoved = true;
    _listeners.clear();
}

bool EventDispatcher::hasEventListener(std::string_view type) const {
    const auto* known = find(type);
    return known && std::any_of(known->listeners->begin(), known->listeners->end(),
                        [](const auto& listener) { return listener->handler.isAlive(); });
}

bool EventDispatcher::dispatchEvent(Event& event) {
    const auto self = shared_from_this(); // A listener may dispose and release the sender.
    event._target = this;
    if (!event._bubbles) {
        invokeListeners(event);
        return !event._isDefaultPrevented;
    }
    // The road upward is fixed before the first listener runs, since listeners take objects out of the tree.
    std::vector<std::shared_ptr<Object>> road;
    for (auto* object = eventParent(); object; object = object->eventParent())
        if (object->find(event._type))
            road.push_back(object->shared_from_this());
    invokeListeners(event);
    for (const auto& object : road) {
        if (event._isStopped)
            break;
        static_cast<EventDispatcher&>(*object).invokeListeners(event);
    }
    return !event._isDefaultPrevented;
}

bool EventDispatcher::dispatchAlong(const std::vector<std::shared_ptr<EventDispatcher>>& road, Event& event) {
    for (const auto& object : road) {
        if (event._isStopped)
            break;
        event._target = road.front().get();
        object->invokeListeners(event);
    }
    return !event._isDefaultPrevented;
}

bool EventDispatcher::dispatchEventWith(std::string_view type, bool bubbles, std::any data) {
    if (!bubbles && !find(type))
        return true;
    Event event(type, bubbles, std::move(data));
    return dispatchEvent(event);
}

const EventDispatcher::TypeListeners* EventDispatcher::find(std::string_view type) const {
    for (const auto& known : _listeners)
        if (known.type == type)
            return &known;
    return nullptr;
}

void EventDispatcher::invokeListeners(Event& event) {
    const auto* known = find(event._type);
    if (!known)
        return;
    const auto snapshot = known->listeners;
    for (const auto& listener : *snapshot) {
        if (listener->isRemoved)
            continue;
        event._currentTarget = this;
        Guard::run([&] { listener->handler(event); });
        if (event._isStoppedAtOnce)
            return;
    }
}

} // namespace platform
