#include "toolkit/display/LayerRenderer.h"

#include "display/Painter.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

#include <algorithm>

namespace toolkit {

bool LayerRenderer::isAllowed = true;
std::optional<std::set<int>> LayerRenderer::onlyLayers;

void LayerRenderer::render(const display::Container& container, display::Painter& painter) {
    const display::Matrix matrix = painter.matrix();
    const double alpha = painter.alpha();
    for (auto& layer : _layers) { // An error in a view may have ended the last frame half way.
        layer.batchableObjects.clear();
        layer.individualObjects.clear();
    }
    collect(container, matrix, alpha, 0);
    for (auto& layer : _layers) {
        drawAndForget(layer.batchableObjects, painter);
        drawAndForget(layer.individualObjects, painter);
    }
    painter.setMatrix(matrix);
    painter.setAlpha(alpha);
}

void LayerRenderer::collect(
    const display::Container& container, const display::Matrix& matrix, double alpha, int layerIndex) {
    for (const auto& child : container.children()) {
        if (!child->hasVisibleArea())
            continue;
        auto* part = IDisplayObject::of(child.get());
        const int own = part && part->layerIndex != 0 ? part->layerIndex : layerIndex;
        const bool isIndividual = child->mask() || child->filter();
        const auto* inner = part && !isIndividual ? part->childrenForLayers() : nullptr;
        if (inner) {
            collect(*inner, matrix * child->matrix(), alpha * child->alpha(), own);
        } else if (!onlyLayers || onlyLayers->contains(own)) {
            auto& data = layer(own);
            (isIndividual ? data.individualObjects : data.batchableObjects).push_back({child.get(), matrix, alpha});
        }
    }
}

LayerRenderer::LayerData& LayerRenderer::layer(int layerIndex) {
    const auto place = std::lower_bound(_layers.begin(), _layers.end(), layerIndex,
        [](const LayerData& layer, int index) { return layer.layerIndex < index; });
    return place != _layers.end() && place->layerIndex == layerIndex ? *place
                                                                     : *_layers.insert(place, {layerIndex, {}, {}});
}

void LayerRenderer::drawAndForget(std::vector<LayerObjectData>& objects, display::Painter& painter) {
    for (const auto& [object, parentMatrix, parentAlpha] : objects) {
        painter.setMatrix(parentMatrix);
        painter.setAlpha(parentAlpha);
        painter.draw(*object);
    }
    objects.clear();
}

} // namespace toolkit
