#include "display/Container.h"

#include "display/Painter.h"
#include "display/Stage.h"
#include "platform/Error.h"

#include <algorithm>

namespace display {

namespace {

// Listeners may change the tree while it is told: the objects to tell are fixed first.
void collectListeners(
    DisplayObject& object, std::string_view type, std::vector<std::shared_ptr<platform::Object>>& found) {
    if (object.hasEventListener(type))
        found.push_back(object.shared_from_this());
    if (const auto* container = dynamic_cast<Container*>(&object))
        for (const auto& child : container->children())
            collectListeners(*child, type, found);
}

void tellSubtree(DisplayObject& object, std::string_view type) {
    std::vector<std::shared_ptr<platform::Object>> listeners;
    collectListeners(object, type, listeners);
    for (const auto& listener : listeners)
        static_cast<platform::EventDispatcher&>(*listener).dispatchEventWith(type);
}

} // namespace

void Container::destroy() {
    // Children leave while they are disposed: the list shrinks from its end.
    while (!_children.empty()) {
        const auto child = _children.back();
        child->dispose();
        if (!_children.empty() && _children.back() == child)
            removeChildAt(childCount() - 1);
    }
    DisplayObject::destroy();
}

int Container::childIndex(const DisplayObject& child) const {
    // From the end: most leave soon after they came, and a container is emptied from there.
    for (int i = childCount() - 1; i >= 0; --i)
        if (_children[size_t(i)].get() == &child)
            return i;
    return -1;
}

void Container::setChildIndex(const DisplayObject& child, int index) {
    const int current = childIndex(child);
    if (current < 0)
        throw platform::Error("Not a child of this container");
    const auto begin = _children.begin();
    index = std::clamp(index, 0, childCount() - 1);
    if (index < current)
        std::rotate(begin + index, begin + current, begin + current + 1);
    else if (index > current)
        std::rotate(begin + current, begin + current + 1, begin + index + 1);
    changed();
}

void Container::addChildAt(std::shared_ptr<DisplayObject> child, int index) {
    if (!child || isDisposed())
        return;
    if (isInside(*child))
        throw platform::Error("An object can't be added to itself or to its own children");
    if (child->parent() == this) {
        setChildIndex(*child, index);
        return;
    }
    child->removeFromParent();
    _children.insert(_children.begin() + std::clamp(index, 0, childCount()), child);
    child->_parent = this;
    _innerContainers += child->_isContainer;
    changed();
    child->dispatchEventWith(ADDED, true);
    if (child->parent() == this && stage())
        tellSubtree(*child, ADDED_TO_STAGE);
}

void Container::removeChild(const DisplayObject& child, bool isDisposed) {
    const int index = childIndex(child);
    if (index >= 0)
        removeChildAt(index, isDisposed);
}

std::shared_ptr<DisplayObject> Container::removeChildAt(int index, bool isDisposed) {
    auto child = _children.at(size_t(index));
    if (stage())
        tellSubtree(*child, REMOVED_FROM_STAGE);
    index = childIndex(*child); // A listener may have moved it.
    if (index >= 0) {
        _children.erase(_children.begin() + index);
        child->_parent = nullptr;
        _innerContainers -= child->_isContainer;
        changed();
    }
    if (isDisposed)
        child->dispose();
    return child;
}

void Container::removeAllChildren(bool isDisposed) {
    while (!_children.empty())
        removeChildAt(childCount() - 1, isDisposed);
}

Rectangle Container::bounds(const DisplayObject* target) const {
    if (!target)
        target = this;
    if (_children.empty()) {
        const Point origin = matrixTo(target).apply({0, 0});
        return {origin.x, origin.y, 0, 0};
    }
    Rectangle all = _children.front()->bounds(target);
    for (size_t i = 1; i < _children.size(); ++i)
        all = all.united(_children[i]->bounds(target));
    return all;
}

DisplayObject* Container::hitTest(Point local, bool isForTouch) {
    if (isForTouch && (!visible() || !touchable()))
        return nullptr;
    if (!isShownAt(local))
        return nullptr;
    for (size_t i = _children.size(); i > 0; --i) {
        auto& child = *_children[i - 1];
        if (!child.hasVisibleArea())
            continue;
        if (auto* hit = child.hitTest(child.matrix().inverted().apply(local), isForTouch))
            return hit;
    }
    return nullptr;
}

void Container::prerenderTree() {
    prerender();
    for (size_t i = 0; _innerContainers > 0 && i < _children.size(); ++i) { // Views come and go meanwhile.
        if (!_children[i]->_isContainer || !_children[i]->hasVisibleArea())
            continue;
        const auto child = std::static_pointer_cast<Container>(_children[i]);
        child->prerenderTree();
    }
}

void Container::render(Painter& painter) {
    for (const auto& child : _children)
        painter.draw(*child);
}

DisplayObject* Sprite::hitTest(Point local, bool isForTouch) {
    return _clip.isEmpty() || _clip.contains(local) ? Container::hitTest(local, isForTouch) : nullptr;
}

void Sprite::render(Painter& painter) {
    if (_clip.isEmpty()) {
        Container::render(painter);
        return;
    }
    painter.pushClip(_clip);
    Container::render(painter);
    painter.popClip();
}

} // namespace display
