#pragma once

#include "display/BlockPicture.h"
#include "display/Geometry.h"
#include "platform/Callback.h"
#include "platform/Loop.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace display {

/// The pixels that textures show: one picture on the GPU, shared by all regions of it.
///
/// It exists at its final size at once and is filled later; nothing is drawn of it before. What it needs to come back
/// after a lost context is kept here: the pixels, or a way to get them again.
class TextureStorage {
public:
    struct Options {
        bool isRepeated = false;
        bool hasMipMaps = false;
        bool isSmooth = true;
        /// Keep the pixels in memory; otherwise `restore` must bring them again after a lost context.
        bool keepsPixels = true;
    };

    TextureStorage(int width, int height, Options options);
    ~TextureStorage();
    TextureStorage(const TextureStorage&) = delete;
    TextureStorage& operator=(const TextureStorage&) = delete;

    /// Pixels, whatever was announced: the first ones decide the size.
    int width() const { return _width; }
    int height() const { return _height; }

    /// They travel to the GPU with one of the next frames.
    void setPixels(platform::Bitmap bitmap);
    /// The same for a picture that the GPU takes as it is.
    void setBlocks(BlockPicture picture);
    void setContent(PictureContent content);
    /// Without pixels of its own it is drawn into.
    void makeDrawable();
    bool isDrawable() const { return _isDrawable; }
    bool isUploaded() const { return _isUploaded; }
    bool hasPixels() const { return _hasPixels; }
    bool isOpaque() const { return _isOpaque; }
    bool hasMipMaps() const { return _hasMipMaps; }
    /// Its colours do not carry their alpha yet: whoever draws it sees to that.
    bool hasStraightAlpha() const { return _hasStraightAlpha; }
    /// Its alpha is a picture of its own.
    bool hasSeparateAlpha() const { return _hasSeparateAlpha; }
    /// Of its picture on the GPU, counted over all of them.
    uint64_t lastChange() const { return _lastChange; }

    /// Told once the pixels are on the GPU, at each context.
    void setUploadedHandler(platform::Callback<void()> handler) { _uploadedHandler = std::move(handler); }
    /// Asked for the pixels again after a lost context, when they were not kept.
    void setRestoreHandler(platform::Callback<void()> handler) { _restoreHandler = std::move(handler); }

private:
    friend class Gpu;

    struct Pixels {
        std::vector<platform::Bitmap> levels;
        bool isOpaque = true;
    };
    static Pixels prepare(platform::Bitmap bitmap, bool hasMipMaps);
    void take(Pixels pixels);
    void startUpload(bool isOpaque);
    void forgetContent();
    bool hasContent() const { return !_levels.empty() || !_blocks.empty(); }
    size_t levelCount() const { return std::max(_levels.size(), _blocks.size()); }
    /// What this GPU can't take is left out. Regions are told by their share of the whole: they hold all the same.
    void adapt(int mostPixels, bool takesAllSizes);

    int _width;
    int _height;
    Options _options;
    bool _hasMipMaps; ///< Unless the picture or the GPU does without.
    bool _hasStraightAlpha = false;
    bool _hasSeparateAlpha = false;
    std::vector<platform::Bitmap> _levels;    ///< The picture, and with mip maps each half as large as the one before.
    std::vector<BlockPicture::Level> _blocks; ///< Or these.
    BlockFormat _blockFormat{};
    platform::Loop::Registration _preparation;
    bool _hasPixels = false;
    bool _isDrawable = false;
    bool _isUploaded = false;
    bool _isOpaque = false;
    bool _isChanged = false; ///< While it was shown: the new pixels must not wait for each other, or it would blink.
    size_t _nextLevel = 0;   ///< How far the pixels have travelled.
    int _nextRow = 0;
    platform::Callback<void()> _uploadedHandler;
    platform::Callback<void()> _restoreHandler;

    unsigned _name = 0; ///< Of the GPU's object, in the context with this number.
    unsigned _alphaName = 0;
    unsigned _frameBuffer = 0;
    unsigned _stencil = 0;
    uint64_t _lastChange = 0;
    mutable bool _usesMipMaps = false; ///< As the GPU was told last.
    int _contextNumber = 0;
};

/// What images show: a whole storage or a region of it, perhaps trimmed of its empty border and lying on its side.
/// Immutable, and so shared freely.
class Texture {
public:
    struct Region {
        Rectangle area;         ///< In the storage, in pixels.
        Rectangle frame;        ///< The untrimmed picture round it: x and y are 0 or negative. Empty: not trimmed.
        bool isRotated = false; ///< Turned by a quarter, clockwise.
    };

    explicit Texture(std::shared_ptr<TextureStorage> storage, double scale = 1);
    Texture(const std::shared_ptr<const Texture>& parent, const Region& region);

    static std::shared_ptr<Texture> fromColor(int width, int height, uint32_t argb);
    static std::shared_ptr<Texture> fromBitmap(platform::Bitmap bitmap, TextureStorage::Options options = {});
    /// Without pixels it has no size either; it takes that of its picture.
    static std::shared_ptr<Texture> ofUnknownSize(TextureStorage::Options options = {});
    /// At its final size, filled through its storage later.
    static std::shared_ptr<Texture> empty(int width, int height, TextureStorage::Options options = {});

    /// Untrimmed, in logical pixels.
    double width() const { return _frame.isEmpty() ? content().width : _frame.width; }
    double height() const { return _frame.isEmpty() ? content().height : _frame.height; }
    /// Where the pixels that exist lie in the untrimmed picture.
    Rectangle content() const {
        return _takesSize ? Rectangle{0, 0, double(_storage->width()), double(_storage->height())}
                          : Rectangle{-_frame.x, -_frame.y, _size.width, _size.height};
    }
    const Rectangle& frame() const { return _frame; }
    const Rectangle& region() const { return _area; }
    bool isRotated() const { return _isRotated; }
    bool isOpaque() const { return _storage->isOpaque() && _frame.isEmpty(); }

    const std::shared_ptr<TextureStorage>& storage() const { return _storage; }
    bool isReady() const { return _storage->isUploaded() || _storage->isDrawable(); }

    /// From 0..1 across this region's pixels to 0..1 across the storage.
    Point toStorage(double u, double v) const {
        return _isRotated ? Point{_left + (1 - v) * _across, _top + u * _down}
                          : Point{_left + u * _across, _top + v * _down};
    }

private:
    void mapRegion();

    std::shared_ptr<TextureStorage> _storage;
    Rectangle _area; ///< In the storage.
    Rectangle _frame;
    Rectangle _size; ///< Upright, in logical pixels; only width and height count.
    bool _isRotated = false;
    bool _takesSize = false;
    double _left = 0, _top = 0, _across = 1, _down = 1;
};

using TexturePtr = std::shared_ptr<const Texture>;

} // namespace display
