#include "toolkit/display/SmartDisplayObjectContainer.h"

#include "display/Painter.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

#include <algorithm>

namespace toolkit {

using display::DisplayObject;
using display::Rectangle;

void SmartDisplayObjectContainer::initInstance() {
    createChildren();
    completeInit();
}

// --- Size ---

double SmartDisplayObjectContainer::width() const {
    const double own = sizeComponent().width();
    return isSet(own) ? own * scaleX() : Container::bounds(parent()).width;
}

double SmartDisplayObjectContainer::height() const {
    const double own = sizeComponent().height();
    return isSet(own) ? own * scaleY() : Container::bounds(parent()).height;
}

void SmartDisplayObjectContainer::setVisible(bool isVisible) {
    if (visible() == isVisible)
        return;
    Container::setVisible(isVisible);
    notifySizeChanged();
}

Rectangle SmartDisplayObjectContainer::bounds(const DisplayObject* target) const {
    if (!sizeComponent().isSizeSet())
        return Container::bounds(target);
    const double ownWidth = sizeComponent().width();
    const double ownHeight = sizeComponent().height();
    if (!target || target == this)
        return {0, 0, ownWidth, ownHeight};
    if (target == parent())
        return {x(), y(), ownWidth, ownHeight};
    const display::Point origin = matrixTo(target).apply({0, 0});
    return {origin.x, origin.y, ownWidth, ownHeight};
}

void SmartDisplayObjectContainer::resetFillSize() {
    IDisplayObject::resetFillSize();
    for (const auto& child : children())
        if (auto* part = of(child.get()))
            part->resetFillSize();
}

void SmartDisplayObjectContainer::updateWrapSize() {
    for (const auto& child : children())
        if (auto* part = of(child.get()))
            part->updateWrapSize();
    const Rectangle own = bounds(parent());
    setOriginalSize(own.width, own.height);
    IDisplayObject::updateWrapSize();
}

void SmartDisplayObjectContainer::updateFillSize() {
    takeFillSize();
    for (const auto& child : children())
        if (auto* part = of(child.get()))
            part->updateFillSize();
    handleSizeUpdated();
}

void SmartDisplayObjectContainer::updateSize() {
    if (isDisposed() || !sizeInited())
        return;
    resetFillSize();
    updateWrapSize();
    updateFillSize();
}

// --- Tooltip ---

void SmartDisplayObjectContainer::setTooltip(TooltipSource tooltip) {
    _tooltip = std::make_unique<TooltipSource>(std::move(tooltip));
    TooltipOrganizer::handleTooltipChanged(*this);
}

void SmartDisplayObjectContainer::clearTooltip() {
    _tooltip = nullptr;
    TooltipOrganizer::handleTooltipChanged(*this);
}

DisplayObject* SmartDisplayObjectContainer::hitTest(display::Point local, bool isForTouch) {
    if (!_tooltip || (isForTouch && (!visible() || !touchable())))
        return Container::hitTest(local, isForTouch);
    return containsPoint(local) ? this : nullptr;
}

// --- Layers ---

bool SmartDisplayObjectContainer::allowRenderLayers = true;

namespace {

struct LayerObjectData {
    int layerIndex;
    DisplayObject* object;
    display::Matrix parentMatrix;
    double parentAlpha;
};

void collect(const display::Container& container, const display::Matrix& matrix, double alpha, int layer,
             std::vector<LayerObjectData>& objects) {
    for (const auto& child : container.children()) {
        if (!child->hasVisibleArea())
            continue;
        const auto* part = IDisplayObject::of(child.get());
        const int own = part && part->layerIndex != 0 ? part->layerIndex : layer;
        // A view with a mask or a filter can only be drawn as a whole.
        const auto* group = dynamic_cast<const SmartDisplayObjectContainer*>(child.get());
        if (group && !group->mask() && !group->filter())
            collect(*group, matrix * group->matrix(), alpha * group->alpha(), own, objects);
        else
            objects.push_back({own, child.get(), matrix, alpha});
    }
}

} // namespace

void SmartDisplayObjectContainer::render(display::Painter& painter) {
    if (!_isDrawnByLayers || !allowRenderLayers) {
        Container::render(painter);
        return;
    }
    std::vector<LayerObjectData> objects;
    collect(*this, painter.matrix(), painter.alpha(), 0, objects);
    const auto byLayer = [](const auto& a, const auto& b) { return a.layerIndex < b.layerIndex; };
    std::stable_sort(objects.begin(), objects.end(), byLayer);
    const display::Matrix matrix = painter.matrix();
    const double alpha = painter.alpha();
    for (const auto& [layer, object, parentMatrix, parentAlpha] : objects) {
        painter.setMatrix(parentMatrix);
        painter.setAlpha(parentAlpha);
        painter.draw(*object);
    }
    painter.setMatrix(matrix);
    painter.setAlpha(alpha);
}

// --- Readiness ---

void SmartDisplayObjectContainer::addChildAt(std::shared_ptr<DisplayObject> child, int index) {
    if (auto* part = of(child.get()); part && child->parent() != this && !isDisposed()) {
        child->addEventListener(EVENT_READY, {this, &SmartDisplayObjectContainer::handleChildReadiness});
        child->addEventListener(EVENT_NOT_READY, {this, &SmartDisplayObjectContainer::handleChildReadiness});
        const bool wasReady = isReadyToShow();
        setChildReady(*part, part->isReadyToShow());
        if (wasReady != isReadyToShow())
            dispatchEventWith(EVENT_NOT_READY);
    }
    Container::addChildAt(std::move(child), index);
}

std::shared_ptr<DisplayObject> SmartDisplayObjectContainer::removeChildAt(int index, bool isDisposed) {
    const auto child = childAt(index);
    if (auto* part = of(child.get())) {
        child->removeEventListener(EVENT_READY, {this, &SmartDisplayObjectContainer::handleChildReadiness});
        child->removeEventListener(EVENT_NOT_READY, {this, &SmartDisplayObjectContainer::handleChildReadiness});
        const bool wasReady = isReadyToShow();
        setChildReady(*part, true);
        if (wasReady != isReadyToShow())
            dispatchEventWith(EVENT_READY);
    }
    // A listener may have taken it out already, or others before it.
    const int place = childIndex(*child);
    return place < 0 ? child : Container::removeChildAt(place, isDisposed);
}

void SmartDisplayObjectContainer::setContentReady(bool isReady) {
    const bool wasReady = isReadyToShow();
    _isContentReady = isReady;
    tellReadiness(wasReady);
}

void SmartDisplayObjectContainer::handleChildReadiness(platform::Event& event) {
    auto* part = of(dynamic_cast<DisplayObject*>(event.target()));
    if (!part)
        return;
    const bool wasReady = isReadyToShow();
    setChildReady(*part, event.type() == EVENT_READY);
    tellReadiness(wasReady);
}

void SmartDisplayObjectContainer::setChildReady(IDisplayObject& child, bool isReady) {
    std::erase(_notReadyChildren, &child);
    if (!isReady)
        _notReadyChildren.push_back(&child);
}

void SmartDisplayObjectContainer::tellReadiness(bool wasReady) {
    if (wasReady == isReadyToShow())
        return;
    if (wasReady)
        handleNotReadyToShow();
    else
        handleReadyToShow();
}

std::string SmartDisplayObjectContainer::getNotReadyChildrenForLogging() const {
    std::vector<std::string> paths;
    addNotReadyPaths(paths, "");
    std::string text;
    for (const auto& path : paths)
        text += (text.empty() ? "" : ",\n") + path;
    return text;
}

void SmartDisplayObjectContainer::addNotReadyPaths(std::vector<std::string>& paths,
                                                   const std::string& parentPath) const {
    if (isReadyToShow())
        return;
    const std::string path = (parentPath.empty() ? "" : parentPath + " > ") + std::string(className());
    if (_notReadyChildren.empty())
        paths.push_back(path);
    for (auto* child : _notReadyChildren) {
        if (const auto* container = dynamic_cast<const SmartDisplayObjectContainer*>(&child->view()))
            container->addNotReadyPaths(paths, path);
        else
            paths.push_back(path + " > " + std::string(child->view().className()));
    }
}

} // namespace toolkit
