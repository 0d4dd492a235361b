#pragma once

#include "corelib/Properties.h"
#include "platform/Object.h"

#include <variant>

namespace corelib {

/// Distinct items. Texts, numbers and Booleans are told apart by their text form and come back as texts: 5 and "5" are
/// one item. Objects are told apart by what they are, not by what they hold.
class Set {
public:
    using ObjectItem = std::shared_ptr<platform::Object>;
    using Item = std::variant<std::string, ObjectItem>;

    /// False when it was there already.
    bool add(const Value& value);
    bool add(ObjectItem object);
    bool has(const Value& value) const;
    bool has(const ObjectItem& object) const;
    bool remove(const Value& value);
    bool remove(const ObjectItem& object);

    size_t size() const { return _texts.size() + _objects.size(); }
    bool isEmpty() const { return size() == 0; }
    /// Texts first.
    std::vector<Item> toArray() const;
    const std::vector<std::string>& texts() const { return _texts; }
    /// Takes one out, a text if there is one. Not to be called on an empty set.
    Item pop();
    /// False when it was empty.
    bool clear();

private:
    std::vector<std::string> _texts; // Sorted.
    std::vector<ObjectItem> _objects;
};

} // namespace corelib
