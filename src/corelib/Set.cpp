#include "corelib/Set.h"

#include "platform/Error.h"

#include <algorithm>

namespace corelib {

bool Set::add(const Value& value) {
    std::string text = value.toString();
    const auto place = std::lower_bound(_texts.begin(), _texts.end(), text);
    if (place != _texts.end() && *place == text)
        return false;
    _texts.insert(place, std::move(text));
    return true;
}

bool Set::add(ObjectItem object) {
    if (has(object))
        return false;
    _objects.push_back(std::move(object));
    return true;
}

bool Set::has(const Value& value) const {
    return std::binary_search(_texts.begin(), _texts.end(), value.toString());
}

bool Set::has(const ObjectItem& object) const {
    return std::find(_objects.begin(), _objects.end(), object) != _objects.end();
}

bool Set::remove(const Value& value) {
    return std::erase(_texts, value.toString()) > 0;
}

bool Set::remove(const ObjectItem& object) {
    return std::erase(_objects, object) > 0;
}

std::vector<Set::Item> Set::toArray() const {
    std::vector<Item> items(_texts.begin(), _texts.end());
    items.insert(items.end(), _objects.begin(), _objects.end());
    return items;
}

Set::Item Set::pop() {
    if (isEmpty())
        throw platform::Error("Can not use pop() on empty set.");
    Item item;
    if (_texts.empty()) {
        item = std::move(_objects.back());
        _objects.pop_back();
    } else {
        item = std::move(_texts.back());
        _texts.pop_back();
    }
    return item;
}

bool Set::clear() {
    const bool hadItems = !isEmpty();
    _texts.clear();
    _objects.clear();
    return hadItems;
}

} // namespace corelib
