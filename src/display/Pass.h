#pragma once

#include "display/BlendMode.h"
#include "display/Matrix3D.h"
#include "display/Texture.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace display {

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

/// A program of its own for some pictures, with its numbers and further textures.
struct Effect {
    const Program* program = nullptr;
    std::array<float, 32> data{};
    std::array<const TextureStorage*, 3> textures{}; ///< `t1` to `t3`.

    friend bool operator==(const Effect&, const Effect&) = default;
};

/// All that is drawn into one target: corners in one stream, and how they are to be drawn.
struct Pass {
    static constexpr int SLOTS = 4;

    struct Target {
        TextureStorage* storage = nullptr; ///< Null is the window.
        int width = 0;                     ///< Pixels.
        int height = 0;
        Rectangle viewPort; ///< Where in the target, in pixels.
        Rectangle area;     ///< What part of the coordinates it shows.
        /// Of a window: how many frames ago the picture was shown that is drawn over now; 0: it may be anything.
        int bufferAge = 0;
        bool isCleared = true;
        uint32_t background = 0; ///< ARGB.
        Point eye{};             ///< Before this point the viewer looks at objects in space.
    };
    struct Corner {
        float x, y, u, v;
        uint32_t color; ///< Premultiplied.
        uint32_t extra; ///< Added colour, and the texture's slot above it.
    };
    enum class StencilUse : uint8_t { TEST, RAISE, LOWER };
    /// Quads that are drawn alike, up to where the next command begins.
    struct Command {
        std::array<const TextureStorage*, SLOTS> textures{};
        int textureCount = 0;
        BlendMode blendMode;
        int effect = -1;
        int projection = 0;
        int clip = -1;
        uint8_t stencilLevel = 0;
        StencilUse stencilUse = StencilUse::TEST;
        size_t firstCorner = 0;
        bool isDyed = false; ///< Some corners have a colour to be added.

        bool isMask() const { return stencilUse != StencilUse::TEST; }
    };
    struct Clip {
        Rectangle area; ///< In the coordinates of the target.
        int previous;
        bool isMask; ///< Not upright: done by the stencil.
    };

    Target target;
    StreamBuffer<Corner> corners;
    std::vector<Command> commands;
    std::vector<Effect> effects;
    std::vector<Matrix3D> projections; ///< The first changes nothing.
    std::vector<Clip> clips;

    bool hasMasks() const {
        return std::any_of(clips.begin(), clips.end(), [](const Clip& clip) { return clip.isMask; });
    }
    size_t endOf(size_t command) const {
        return command + 1 < commands.size() ? commands[command + 1].firstCorner : corners.size();
    }
};

} // namespace display
