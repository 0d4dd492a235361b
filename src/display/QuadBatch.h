#pragma once

#include "display/Image.h"

#include <vector>

namespace display {

/// Many pictures as one object: copies of images and quads, as they were when they were added.
class QuadBatch : public DisplayObject {
public:
    void clear();
    int quadCount() const { return int(_corners.size() / 4); }

    /// With the picture's own place and alpha.
    void add(const Image& image) { add(image, image.matrix(), image.alpha()); }
    void add(const Quad& quad) { add(quad, quad.matrix(), quad.alpha()); }
    void add(const Image& image, const Matrix& place, double alpha = 1);
    void add(const Quad& quad, const Matrix& place, double alpha = 1);

    /// Of all that is in the batch.
    void setColor(uint32_t rgb);

    Rectangle bounds(const DisplayObject* target) const override;
    void render(Painter& painter) override;

protected:
    QuadBatch() = default;

private:
    /// Neighbours of one picture; null is plain colour.
    struct Run {
        std::shared_ptr<const TextureStorage> picture;
        size_t end;
    };
    void add(std::shared_ptr<const TextureStorage> picture, std::array<Vertex, 4> corners, const Matrix& place,
        double alpha);

    std::vector<Vertex> _corners;
    std::vector<Run> _runs;
};

} // namespace display
