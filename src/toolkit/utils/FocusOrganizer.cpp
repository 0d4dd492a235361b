#include "toolkit/utils/FocusOrganizer.h"

#include <set>

namespace toolkit {

namespace {

std::set<IFocusable*>& items() {
    static auto* instance = new std::set<IFocusable*>; // Items may outlive static objects.
    return *instance;
}

} // namespace

IFocusable::~IFocusable() {
    FocusOrganizer::unregisterFocusableItem(this);
}

void FocusOrganizer::registerFocusableItem(IFocusable* item) {
    items().insert(item);
}

void FocusOrganizer::unregisterFocusableItem(IFocusable* item) {
    items().erase(item);
}

void FocusOrganizer::clearFocus() {
    for (auto* item : std::set(items()))
        if (items().contains(item))
            item->handleFocusOut();
}

} // namespace toolkit
