#pragma once

#include "display/Texture.h"

#include <string>
#include <string_view>

namespace display {

/// A program of the GPU, made from its source in whatever context is current. The vertex part is always the same; the
/// fragment part is ours to write: it sees `uv`, `tint` (premultiplied), `added` and the textures `t0` to `t3`, and may
/// read `uniform vec4 data[8]`.
class Program {
public:
    explicit Program(std::string_view fragmentSource) : _fragmentSource(fragmentSource) {}

    /// Programs are shared by name: registered once, made anew in each context.
    static const Program& get(std::string_view name, std::string_view fragmentSource);

private:
    friend class Gpu;
    friend class PassPlayer;

    std::string _fragmentSource;
    mutable unsigned _name = 0;
    mutable int _projection = -1;
    mutable int _data = -1;
    mutable int _contextNumber = 0;
};

/// The one place that makes and forgets objects of the GPU. Their names belong to the context that made them; after a
/// lost context they are forgotten, not deleted.
class Gpu {
public:
    /// Called with a context just made; textures begin to travel to it again.
    static void startContext(int contextNumber);
    /// No context: nothing is drawn and nothing deleted until the next.
    static void endContext() { startContext(0); }
    static bool hasContext() { return contextNumber() != 0; }
    static int contextNumber();
    static std::string driverName();
    static std::string versionName();
    static int maxTextureSize();

    static void enqueueUpload(TextureStorage& storage);
    /// Sends pictures to the GPU until the time is used up, large ones in pieces. True when any is complete.
    static bool uploadPending(double mostMilliseconds);
    static bool hasPendingUploads();
    /// Before its turn: for small pictures that may not blink when they change.
    static void uploadNow(TextureStorage& storage);
    static void release(TextureStorage& storage);
    /// How many were released: whoever remembers one without owning it asks whether it may still be there.
    static uint64_t releaseCount();
    /// How often a picture on the GPU has changed: what changes from now on has a higher count.
    static uint64_t changeCount();
    /// Whether the picture of one of them has changed since, or may be another one's by now.
    static bool haveChanged(const std::vector<const TextureStorage*>& storages, uint64_t changeCount);

    /// Whether it is shown so small that mip maps make a difference.
    static void bindTexture(int slot, const TextureStorage& storage, bool isShrunk = true);
    /// Makes the storage the target of drawing; null is the window.
    static void bindTarget(TextureStorage* storage, bool hasMasks = false);
    static void useProgram(const Program& program);
    /// Of the current target, rows from the top.
    static platform::Bitmap readPixels(int width, int height);

private:
    static void makeTexture(TextureStorage& storage);
    static bool uploadPiece(TextureStorage& storage);
};

} // namespace display
