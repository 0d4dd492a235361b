#include "toolkit/display/SmartDisplayObjectContainer.h"

#include "platform/Error.h"
#include "toolkit/display/LayerRenderer.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

#include <algorithm>

namespace toolkit {

using display::DisplayObject;
using display::Rectangle;

SmartDisplayObjectContainer::SmartDisplayObjectContainer() = default;
SmartDisplayObjectContainer::~SmartDisplayObjectContainer() = default;

void SmartDisplayObjectContainer::initInstance() {
    createChildren();
    completeInit();
}

void SmartDisplayObjectContainer::createChildren() {
    if (std::exchange(_areChildrenCreated, true))
        throw platform::Error("Children already created in " + std::string(className()));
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
    // Views bring in and take out children when they learn their size.
    for (size_t i = 0; i < children().size(); ++i) {
        const auto child = children()[i];
        if (auto* part = of(child.get()))
            part->updateFillSize();
    }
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
    const bool isReachable = !isForTouch || (visible() && touchable());
    return _tooltip && isReachable && containsPoint(local) ? this : Container::hitTest(local, isForTouch);
}

// --- Layers ---

void SmartDisplayObjectContainer::setAllowRenderLayers(bool isAllowed) {
    LayerRenderer::isAllowed = isAllowed;
    allChanged();
}

void SmartDisplayObjectContainer::setRenderOnlyLayers(std::optional<std::set<int>> layers) {
    LayerRenderer::onlyLayers = std::move(layers);
    allChanged();
}

void SmartDisplayObjectContainer::setRenderByLayersEnabled(bool isEnabled) {
    if (isEnabled == renderByLayersEnabled())
        return;
    _layers = isEnabled ? std::make_unique<LayerRenderer>() : nullptr;
    changed();
}

void SmartDisplayObjectContainer::render(display::Painter& painter) {
    if (_layers && LayerRenderer::isAllowed)
        _layers->render(*this, painter);
    else
        Container::render(painter);
}

// --- Readiness ---

void SmartDisplayObjectContainer::addChildAt(std::shared_ptr<DisplayObject> child, int index) {
    const auto added = child && child->parent() != this ? child : nullptr;
    Container::addChildAt(std::move(child), index);
    if (auto* part = of(added.get()); part && added->parent() == this && !part->isReadyToShow())
        followChild(*part, false);
}

std::shared_ptr<DisplayObject> SmartDisplayObjectContainer::removeChildAt(int index, bool isDisposed) {
    auto child = Container::removeChildAt(index, isDisposed);
    if (auto* part = of(child.get()); part && child->parent() != this)
        followChild(*part, true);
    return child;
}

void SmartDisplayObjectContainer::followChild(IDisplayObject& child, bool isReady) {
    const bool wasReady = isReadyToShow();
    setChildReady(child, isReady);
    if (wasReady != isReadyToShow() && !isDisposed())
        notifyReadiness(!wasReady);
}

void SmartDisplayObjectContainer::handleChildReadiness(IDisplayObject& child, bool isReady) {
    const bool wasReady = isReadyToShow();
    setChildReady(child, isReady);
    tellReadiness(wasReady);
}

void SmartDisplayObjectContainer::setContentReady(bool isReady) {
    const bool wasReady = isReadyToShow();
    _isContentReady = isReady;
    tellReadiness(wasReady);
}

void SmartDisplayObjectContainer::setChildReady(IDisplayObject& child, bool isReady) {
    std::erase(_notReadyChildren, &child);
    if (!isReady)
        _notReadyChildren.push_back(&child);
}

void SmartDisplayObjectContainer::tellReadiness(bool wasReady) {
    if (wasReady == isReadyToShow() || isDisposed())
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

void SmartDisplayObjectContainer::addNotReadyPaths(
    std::vector<std::string>& paths, const std::string& parentPath) const {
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
