#pragma once

#include "display/BlendMode.h"
#include "display/Matrix3D.h"
#include "display/Texture.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace display {

class DisplayObject;
class Program;

/// A growing array that does not clear its memory: it is filled anew in every frame and goes to the GPU in whole blocks.
/// A driver uses its memory again for a buffer of the same size, and fresh memory costs more than all else.
template <class T>
class StreamBuffer {
public:
    T* grow(size_t count) {
        if (_size + count > _capacity) {
            _capacity = inBlocks(std::max(_size + count, _capacity * 2));
            std::unique_ptr<T[]> larger(new T[_capacity]);
            std::copy(_items.get(), _items.get() + _size, larger.get());
            _items = std::move(larger);
        }
        T* place = _items.get() + _size;
        _size += count;
        return place;
    }
    void clear() { _size = 0; }
    size_t size() const { return _size; }
    const T* data() const { return _items.get(); }
    size_t bytesToSend() const { return inBlocks(_size) * sizeof(T); }

private:
    static size_t inBlocks(size_t count) { return (count + 1023) / 1024 * 1024; }

    std::unique_ptr<T[]> _items;
    size_t _size = 0;
    size_t _capacity = 0;
};

/// A corner of what is drawn, in the object's own coordinates. The colour is straight: the painter applies its alpha.
struct Vertex {
    float x = 0;
    float y = 0;
    float u = 0; ///< In the storage, 0 to 1.
    float v = 0;
    uint32_t rgba = 0xFFFFFFFF; ///< Red in the lowest byte.
};

constexpr uint32_t packColor(uint32_t rgb, double alpha = 1) {
    const auto a = uint32_t((alpha < 0 ? 0 : alpha > 1 ? 1 : alpha) * 255 + 0.5);
    return (rgb >> 16 & 0xFF) | (rgb & 0xFF00) | (rgb & 0xFF) << 16 | a << 24;
}

/// A program of its own for some pictures, with its numbers and further textures.
struct Effect {
    const Program* program = nullptr;
    std::array<float, 32> data{};
    std::array<const TextureStorage*, 3> textures{}; ///< `t1` to `t3`.
};

/// Draws display objects. What a tree draws is collected first, in as few calls as blend modes, clips and textures
/// allow, and goes to the GPU at the end; what something opaque covers never goes there.
class Painter {
public:
    Painter();
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    // --- For objects that draw ---

    /// A child with its transform, alpha, blend mode, mask and filter.
    void draw(DisplayObject& child);
    /// Four corners in the order top left, top right, bottom left, bottom right. Without a storage they are plain
    /// colour. `isOpaque`: every pixel of the picture is.
    void addQuad(const TextureStorage* storage, const std::array<Vertex, 4>& corners, bool isOpaque = false);
    void addMesh(const TextureStorage* storage, const Vertex* vertices, size_t vertexCount, const uint16_t* indices,
                 size_t indexCount);

    const Matrix& matrix() const { return _matrix; }
    void setMatrix(const Matrix& matrix) { _matrix = matrix; }
    double alpha() const { return _alpha; }
    void setAlpha(double alpha) { _alpha = alpha; }
    BlendMode blendMode() const { return _blendMode; }
    void setBlendMode(BlendMode mode) { _blendMode = mode; }
    /// Colour added to all that is drawn, by its share: tinted pictures.
    void setAddedColor(uint32_t rgb) { _added = rgb; }
    /// Null ends it.
    void setEffect(const Effect* effect);
    /// Holds what a picture needs until it is on its way to the GPU.
    void keep(std::shared_ptr<const void> resource) { _passes.back().kept.push_back(std::move(resource)); }
    void setProjection(const Matrix3D& projection);
    const Matrix3D& projection() const { return _projection; }

    /// Cuts off what lies outside a rectangle in the present coordinates, upright on the screen or not.
    void pushClip(const Rectangle& area);
    void popClip();
    /// Shows only what the mask covers; its matrix is the present one with the mask's own transform.
    void pushMask(DisplayObject& mask, const Matrix& place);
    void popMask();

    // --- For the frame, render textures and filters ---

    struct Target {
        TextureStorage* storage = nullptr; ///< Null is the window.
        int width = 0;                     ///< Pixels.
        int height = 0;
        Rectangle viewPort; ///< Where in the target, in pixels.
        Rectangle area;     ///< What part of the coordinates it shows.
        bool isCleared = true;
        uint32_t background = 0; ///< ARGB.
    };
    /// Everything until `end()` goes to this target; targets nest.
    void begin(const Target& target);
    void end();
    /// What `begin` was given last.
    const Target& target() const { return _passes.back().target; }

    /// Shows the edges of triangles instead.
    void setWireFrame(bool isWireFrame) { _isWireFrame = isWireFrame; }
    /// Since the last call.
    int takeDrawCalls() { return std::exchange(_drawCalls, 0); }

private:
    static constexpr int SLOTS = 4;

    struct GpuVertex {
        float x, y, u, v;
        uint32_t color; // Premultiplied.
        uint32_t extra; // Added colour, and the texture's slot above it.
    };
    enum class StencilUse : uint8_t { TEST, RAISE, LOWER };
    struct Command {
        std::array<const TextureStorage*, SLOTS> textures{};
        int textureCount = 0;
        BlendMode blendMode;
        int effect = -1;
        int projection = 0;
        int clip = -1;
        uint8_t stencilLevel = 0;
        StencilUse stencilUse = StencilUse::TEST;
        size_t firstVertex = 0;
        size_t firstIndex = 0;
        size_t indexCount = 0;
    };
    struct ClipArea {
        Rectangle area; // In the coordinates of the target.
        int previous;
        bool isMask; // Not upright: done by the stencil.
    };
    struct Mask {
        DisplayObject* object; // Null is the rectangle itself.
        Rectangle area;
        Matrix matrix;
    };
    struct Pass {
        Target target;
        StreamBuffer<GpuVertex> vertices;
        StreamBuffer<uint16_t> indices;
        std::vector<Command> commands;
        std::vector<Effect> effects;
        std::vector<Matrix3D> projections;
        std::vector<ClipArea> clips;
        std::vector<Mask> masks;
        std::vector<std::shared_ptr<const void>> kept;

        // What the outer pass goes on with afterwards.
        Matrix matrix;
        double alpha;
        BlendMode blendMode;
        uint32_t added;
        Matrix3D projection;
        int projectionIndex;
        int clip;
        uint8_t stencilLevel;
        int effect;
    };

    bool isMissing(const TextureStorage* picture);
    void drawSpecial(DisplayObject& child, const Matrix& parentMatrix);
    void drawFiltered(DisplayObject& child);
    void pushStencil(const Mask& mask);
    void popStencil();
    void drawMask(const Mask& mask, StencilUse use);
    Command& commandFor(const TextureStorage& storage, BlendMode mode, size_t vertexCount, uint32_t& slot);
    uint32_t premultiplied(uint32_t rgba) const;
    bool coversTarget(double left, double top, double right, double bottom) const;
    void dropCovered();
    void execute(Pass& pass);
    void updateView();

    Matrix _matrix;
    double _alpha = 1;
    BlendMode _blendMode = BlendMode::NORMAL;
    uint32_t _added = 0;
    Matrix3D _projection; // From our coordinates to the target's, with the depth of space.
    int _projectionIndex = 0;
    int _clip = -1;
    uint8_t _stencilLevel = 0;
    StencilUse _stencilUse = StencilUse::TEST;
    int _effect = -1;
    bool _isStateNew = true; // Some of the state above changed since the last command.
    Rectangle _view;         // What can be seen: the target's area within the clip. Empty in space.
    bool _isInSpace = false;

    std::vector<Pass> _passes;
    std::vector<Pass> _sparePasses; // Their memory is used again.
    unsigned _vertexBuffer = 0;
    unsigned _indexBuffer = 0;
    int _bufferContext = 0;
    bool _isWireFrame = false;
    int _drawCalls = 0;
    int _missingPictures = 0; ///< Asked for before they were on the GPU.
};

} // namespace display
