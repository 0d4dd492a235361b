#pragma once

#include "display/Geometry.h"

#include <optional>
#include <set>
#include <vector>

namespace display {
class Container;
class DisplayObject;
class Painter;
} // namespace display

namespace toolkit {

/// Draws all that stands in a container layer by layer, whatever holds it: the backgrounds of all rows of a list, then
/// their icons, then their texts. Like objects lie beside each other then, and go to the GPU together.
///
/// A view with a mask or a filter is drawn as a whole, after the plain objects of its layer.
class LayerRenderer {
public:
    static bool isAllowed;
    static std::optional<std::set<int>> onlyLayers;

    void render(const display::Container& container, display::Painter& painter);

private:
    struct LayerObjectData {
        display::DisplayObject* object;
        display::Matrix parentMatrix;
        double parentAlpha;
    };
    struct LayerData {
        int layerIndex;
        std::vector<LayerObjectData> batchableObjects;
        std::vector<LayerObjectData> individualObjects;
    };

    void collect(const display::Container& container, const display::Matrix& matrix, double alpha, int layerIndex);
    LayerData& layer(int layerIndex);
    static void drawAndForget(std::vector<LayerObjectData>& objects, display::Painter& painter);

    std::vector<LayerData> _layers; ///< Ascending. Empty between frames, but for their memory.
};

} // namespace toolkit
