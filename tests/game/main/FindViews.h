#pragma once

#include "display/Container.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace tests {

/// All views of this class on the stage that can be seen.
template <class View>
std::vector<View*> findViews(const display::Container& container) {
    std::vector<View*> found;
    for (const auto& child : container.children()) {
        if (!child->hasVisibleArea())
            continue;
        if (auto* view = dynamic_cast<View*>(child.get()))
            found.push_back(view);
        if (const auto* inner = dynamic_cast<const display::Container*>(child.get()))
            std::ranges::copy(findViews<View>(*inner), std::back_inserter(found));
    }
    return found;
}

/// The first view of this class on the stage; null when there is none.
template <class View>
View* findView(const display::Container& container) {
    for (const auto& child : container.children()) {
        if (auto* view = dynamic_cast<View*>(child.get()))
            return view;
        const auto* inner = dynamic_cast<const display::Container*>(child.get());
        if (View* view = inner ? findView<View>(*inner) : nullptr)
            return view;
    }
    return nullptr;
}

} // namespace tests
