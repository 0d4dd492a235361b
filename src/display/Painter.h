#pragma once

#include "display/ChangedArea.h"
#include "display/PassPlayer.h"

#include <utility>

namespace display {

class Container;
class DisplayObject;

/// A corner of what is drawn, in the object's own coordinates. The colour is straight: the painter applies its alpha.
struct Vertex {
    float x = 0;
    float y = 0;
    float u = 0; ///< In the storage, 0 to 1.
    float v = 0;
    uint32_t rgba = 0xFFFFFFFF; ///< Red in the lowest byte.
};

/// A rectangle of one colour that shows all of a storage, or a part of it: what most pictures are.
struct Patch {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    uint32_t rgba = 0xFFFFFFFF;
    std::array<float, 8> uv{0, 0, 1, 0, 0, 1, 1, 1}; ///< Of each corner, in the order of quads.

    static Patch over(const Rectangle& area, uint32_t rgba = 0xFFFFFFFF) {
        return {float(area.x), float(area.y), float(area.width), float(area.height), rgba};
    }
};

constexpr uint32_t packColor(uint32_t rgb, double alpha = 1) {
    const auto a = uint32_t((alpha < 0 ? 0 : alpha > 1 ? 1 : alpha) * 255 + 0.5);
    return (rgb >> 16 & 0xFF) | (rgb & 0xFF00) | (rgb & 0xFF) << 16 | a << 24;
}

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
    /// Without a storage it is plain colour. `isOpaque`: every pixel of the picture is.
    void addPatch(const TextureStorage* storage, const Patch& patch, bool isOpaque = false);
    /// The same with four corners: top left, top right, bottom left, bottom right.
    void addQuad(const TextureStorage* storage, const std::array<Vertex, 4>& corners, bool isOpaque = false);
    /// Many of one picture, four corners each: texts, slices.
    void addQuads(const TextureStorage* storage, const Vertex* corners, size_t quadCount);

    const Matrix& matrix() const { return _state.matrix; }
    void setMatrix(const Matrix& matrix) { _state.matrix = matrix; }
    double alpha() const { return _state.alpha; }
    void setAlpha(double alpha) { _state.alpha = alpha; }
    BlendMode blendMode() const { return _state.blendMode; }
    void setBlendMode(BlendMode mode) { _state.blendMode = mode; }
    /// Colour added to all that is drawn, by its share: tinted pictures.
    void setAddedColor(uint32_t rgb) { _state.added = rgb; }
    /// Null ends it.
    void setEffect(const Effect* effect);
    /// Holds what a picture needs until it is on its way to the GPU.
    void keep(std::shared_ptr<const void> resource) { _pass->kept.push_back(std::move(resource)); }
    /// An empty picture to draw into, used again when nobody holds it any more.
    std::shared_ptr<TextureStorage> borrowPicture(int width, int height);
    void setProjection(const Matrix3D& projection);
    const Matrix3D& projection() const { return _pass->projections[size_t(_state.projection)]; }

    /// Cuts off what lies outside a rectangle in the present coordinates, upright on the screen or not.
    void pushClip(const Rectangle& area);
    void popClip();
    /// Shows only what the mask covers; its matrix is the present one with the mask's own transform.
    void pushMask(DisplayObject& mask, const Matrix& place);
    void popMask();

    // --- For the frame, render textures and filters ---

    using Target = Pass::Target;
    /// Everything until `end()` goes to this target; targets nest.
    void begin(const Target& target);
    /// False when the window shows all of it already.
    bool end();
    /// What `begin` was given last.
    const Target& target() const { return _pass->target; }

    PassPlayer& player() { return _player; }

private:
    using StencilUse = Pass::StencilUse;

    /// How things are drawn at this place of the tree.
    struct State {
        Matrix matrix;
        double alpha = 1;
        BlendMode blendMode = BlendMode::NORMAL;
        StencilUse stencilUse = StencilUse::TEST;
        uint8_t stencilLevel = 0;
        uint32_t added = 0;
        int projection = 0; // From our coordinates to the target's, with the depth of space; 0 is none.
        int clip = -1;
        int effect = -1;

        bool isInSpace() const { return projection > 0; }
    };
    struct Mask {
        DisplayObject* object; // Null is the rectangle itself.
        Rectangle area;
        Matrix matrix;
    };
    /// A pass that is still being collected, or was the last one.
    struct Collected : Pass {
        std::vector<Mask> masks;
        std::vector<std::shared_ptr<const void>> kept;
        std::vector<const TextureStorage*> filtered; // What lies behind the pictures that filters have made.
        State outer;                                 // The pass round this one goes on with it.

        // What of it can be copied into the next one.
        static constexpr uint64_t USELESS = UINT64_MAX;
        uint64_t number = USELESS; // Another one for each pass, and after all was dropped again.
        uint64_t lookedAt = 0;     // Changes with a higher count came after it.
        int context = 0;
        uint64_t releaseCount = 0; // The commands name textures that others own.
        uint64_t pictures = 0;     // Textures with a higher count of changes have another picture now.

        size_t circumstances() const { return effects.size() + projections.size() + clips.size() + kept.size(); }
        void clear();
    };

    void render(DisplayObject& object);
    void drawContainer(Container& container);
    void drawAgain(Container& container);
    void drawSpecial(DisplayObject& child);
    void drawFiltered(DisplayObject& child);
    Rectangle drawnArea() const;
    std::vector<const TextureStorage*> drawnTextures() const;
    void pushStencil(const Mask& mask);
    void popStencil();
    void drawMask(const Mask& mask, StencilUse use);
    bool playWindow(Collected& pass);

    bool isMissing(const TextureStorage* picture);
    bool isOutOfView(float left, float top, float right, float bottom) const {
        // One branch, not four: which side it is can't be guessed.
        return (right <= _edges.left) | (left >= _edges.right) | (bottom <= _edges.top) | (top >= _edges.bottom);
    }
    BlendMode opaqueMode(float left, float top, float right, float bottom);
    Pass::Corner* addCorners(const TextureStorage* picture, BlendMode mode, size_t count, uint32_t& extra);
    uint32_t findSlot(const TextureStorage* picture, BlendMode mode);
    uint32_t premultiplied(uint32_t rgba) const;
    bool coversTarget(double left, double top, double right, double bottom) const;
    void dropCovered();

    void handleNewState();
    void handleNewClip();

    State _state;
    Rectangle _view; // What can be seen: the target's area within the clip.
    struct {
        float left, top, right, bottom;
    } _edges{}; // Of the view.

    // The last quad's. Null after anything above has changed: the next one needs another command.
    const TextureStorage* _slotPicture = nullptr;
    BlendMode _slotMode;
    uint32_t _slot = 0;
    bool _isStateNew = true;

    PassPlayer _player;
    StaleArea _staleArea; ///< Of the window.
    std::vector<std::shared_ptr<TextureStorage>> _pictures;
    std::vector<std::unique_ptr<Collected>> _passes;
    Collected* _pass = nullptr;                           ///< The last of them.
    std::vector<std::unique_ptr<Collected>> _sparePasses; ///< Their memory is used again.
    /// The last picture: what stands still is copied from it.
    std::unique_ptr<Collected> _former = std::make_unique<Collected>();
    int _missingPictures = 0; ///< Asked for before they were on the GPU.
};

} // namespace display
