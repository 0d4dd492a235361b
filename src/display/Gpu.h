#pragma once

#include "display/Texture.h"

#include <array>
#include <string>
#include <string_view>

namespace display {

/// How the alpha of pictures is stored: most colours carry it already.
enum class AlphaKind { MULTIPLIED, STRAIGHT, SEPARATE };

/// A program for pictures with one kind of alpha, as the GPU knows it.
struct ProgramVariant {
    unsigned name = 0;
    int projection = -1;
    int data = -1;
    int straight = -1; ///< Which slots have straight alpha.
    int contextNumber = 0;
};

/// A program of the GPU, made from its source in whatever context is current. The vertex part is always the same; the
/// fragment part is ours to write: it sees `uv`, `tint` (premultiplied) and `added`, reads the first texture with
/// `at(place)`, others as `t1` to `t3`, and may read `uniform vec4 data[8]`. All colours carry their alpha.
class Program {
public:
    explicit Program(std::string_view fragmentSource) : _fragmentSource(fragmentSource) {}

    /// Programs are shared by name: registered once, made anew in each context.
    static const Program& get(std::string_view name, std::string_view fragmentSource);

private:
    friend class Gpu;
    friend class PassPlayer;

    std::string _fragmentSource;
    mutable std::array<ProgramVariant, 3> _variants; ///< By the kind of alpha.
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
    /// In which it takes compressed pictures. Known with the first context; the same in all of them.
    static BlockFormats blockFormats();

    static void enqueueUpload(TextureStorage& storage);
    /// Sends pictures to the GPU until the time is used up, large ones in pieces. True when any is complete.
    static bool uploadPending(int mostMilliseconds);
    static bool hasPendingUploads();
    /// Pictures that were there before the context was lost are still on their way.
    static bool isRestoring();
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
    static const ProgramVariant& useProgram(const Program& program, AlphaKind alpha);
    /// Of the current target, rows from the top.
    static platform::Bitmap readPixels(int width, int height);

private:
    static void makeTexture(TextureStorage& storage);
    static void deleteTexture(TextureStorage& storage);
    static bool uploadPiece(TextureStorage& storage);
    static bool uploadRows(TextureStorage& storage);
    static void uploadBlocks(TextureStorage& storage);
};

} // namespace display
