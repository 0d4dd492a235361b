#pragma once

#include "display/BlendMode.h"
#include "display/Matrix3D.h"
#include "display/Texture.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace display {

class Container;
class DisplayObject;
class Program;

/// A growing array that does not clear its memory: it is filled anew in every frame and goes to the GPU in whole
/// blocks. A driver uses its memory again for a buffer of the same size, and fresh memory costs more than all else.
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
    const T& operator[](size_t index) const { return _items[index]; }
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

/// A rectangle of one colour that shows a part of a storage: what most pictures are.
struct Patch {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    std::array<float, 8> uv{}; ///< Of each corner, in the order of quads.
    uint32_t rgba = 0xFFFFFFFF;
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
    /// `isOpaque`: every pixel of the picture is.
    void addPatch(const TextureStorage& storage, const Patch& patch, bool isOpaque);
    /// Four corners in the order top left, top right, bottom left, bottom right. Without a storage they are plain
    /// colour. `isOpaque`: every pixel of the picture is.
    void addQuad(const TextureStorage* storage, const std::array<Vertex, 4>& corners, bool isOpaque = false);
    /// Many of one picture, four corners each: texts, slices.
    void addQuads(const TextureStorage* storage, const Vertex* corners, size_t quadCount);
    /// Triangles, three indices each.
    void addMesh(const TextureStorage* storage, const Vertex* vertices, const uint16_t* indices, size_t indexCount);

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
    void keep(std::shared_ptr<const void> resource) { _pass->kept.push_back(std::move(resource)); }
    /// An empty picture to draw into, used again when nobody holds it any more.
    std::shared_ptr<TextureStorage> borrowPicture(int width, int height);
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
        Point eye{};             ///< Before this point the viewer looks at objects in space.
    };
    /// Everything until `end()` goes to this target; targets nest.
    void begin(const Target& target);
    void end();
    /// What `begin` was given last.
    const Target& target() const { return _pass->target; }

    /// Shows the edges of triangles instead.
    void setWireFrame(bool isWireFrame) { _isWireFrame = isWireFrame; }
    /// Shows all that is really drawn in this one colour (ARGB): the darker a place, the more lies there.
    void setOverdrawColor(std::optional<uint32_t> argb) { _overdrawColor = argb; }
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
    /// What goes to the GPU in one call: quads up to where the next command begins.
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
        std::vector<Command> commands;
        std::vector<Effect> effects;
        std::vector<Matrix3D> projections;
        std::vector<ClipArea> clips;
        std::vector<Mask> masks;
        std::vector<std::shared_ptr<const void>> kept;

        // What of it can be copied into the next one.
        static constexpr uint64_t USELESS = UINT64_MAX;
        uint64_t number = USELESS; // Another one for each pass, and after all was dropped again.
        uint64_t lookedAt = 0;     // Changes with a higher count came after it.
        int context = 0;
        uint64_t releaseCount = 0; // The commands name textures that others own.

        size_t endOf(size_t command) const {
            return command + 1 < commands.size() ? commands[command + 1].firstVertex : vertices.size();
        }
        size_t circumstances() const { return effects.size() + projections.size() + clips.size() + kept.size(); }

        // What the outer pass goes on with afterwards.
        Matrix matrix;
        double alpha = 1;
        BlendMode blendMode;
        uint32_t added = 0;
        Matrix3D projection;
        int projectionIndex = 0;
        int clip = -1;
        uint8_t stencilLevel = 0;
        int effect = -1;
    };

    void render(DisplayObject& object);
    void drawContainer(Container& container);
    void drawAgain(Container& container);
    void drawSpecial(DisplayObject& child);
    void drawFiltered(DisplayObject& child);
    Rectangle drawnArea() const;
    void pushStencil(const Mask& mask);
    void popStencil();
    void drawMask(const Mask& mask, StencilUse use);

    bool isMissing(const TextureStorage* picture);
    bool isOutOfView(float left, float top, float right, float bottom) const {
        // One branch, not four: which side it is can't be guessed.
        return (right <= _edges.left) | (left >= _edges.right) | (bottom <= _edges.top) | (top >= _edges.bottom);
    }
    BlendMode opaqueMode(float left, float top, float right, float bottom);
    GpuVertex* addCorners(const TextureStorage* picture, BlendMode mode, size_t count, uint32_t& extra);
    uint32_t findSlot(const TextureStorage* picture, BlendMode mode);
    GpuVertex transformed(const Vertex& vertex, uint32_t extra) const;
    uint32_t premultiplied(uint32_t rgba) const;
    bool coversTarget(double left, double top, double right, double bottom) const;
    void dropCovered();
    void handleNewState();

    void execute(Pass& pass);
    void prepareBuffers(const Pass& pass);
    void drawQuads(size_t firstVertex, size_t count, bool onlyEdges);
    void resetState();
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
    Rectangle _view; // What can be seen: the target's area within the clip.
    struct {
        float left, top, right, bottom;
    } _edges{}; // Of the view.
    bool _isInSpace = false;

    // The last quad's. Null after anything above has changed: the next one needs another command.
    const TextureStorage* _slotPicture = nullptr;
    BlendMode _slotMode;
    uint32_t _slot = 0;
    bool _isStateNew = true;

    std::vector<std::shared_ptr<TextureStorage>> _pictures;
    std::vector<std::unique_ptr<Pass>> _passes;
    Pass* _pass = nullptr;                           ///< The last of them.
    std::vector<std::unique_ptr<Pass>> _sparePasses; ///< Their memory is used again.
    /// The last picture: what stands still is copied from it.
    std::unique_ptr<Pass> _former = std::make_unique<Pass>();
    unsigned _vertexBuffer = 0;
    unsigned _indexBuffer = 0; ///< The same for all quads.
    int _bufferContext = 0;
    bool _isWireFrame = false;
    std::optional<uint32_t> _overdrawColor;
    int _drawCalls = 0;
    int _missingPictures = 0; ///< Asked for before they were on the GPU.
};

} // namespace display
