/*
 * Keeps pictures ready for the GPU and maps regions onto them. A `TextureStorage` takes a bitmap,
 * for which it computes the smaller levels itself, or blocks, which must bring theirs; both ways
 * end in `startUpload`, which queues the storage with `Gpu`. Large bitmaps with mip maps take a
 * detour through a worker and arrive by callback. A `Texture` holds no pixels: it shares a storage
 * and turns its area into fractions of it.
 */
#include "display/Texture.h"

#include "display/DisplayObject.h"
#include "display/Gpu.h"
#include "platform/Workers.h"

#include <algorithm>
#include <bit>

namespace display {

namespace {

// From here on it takes longer than a frame can spare.
constexpr size_t MOST_BYTES_HALVED_AT_ONCE = 512 * 512 * 4;

// Each pixel is the mean of four.
platform::Bitmap halved(const platform::Bitmap& from) {
    platform::Bitmap half(std::max(1, from.width / 2), std::max(1, from.height / 2));
    // On a side of one pixel the offset is 0, so the same pixel is counted twice instead of
    // reading past the row or the picture. An odd last column or row is left out: 5 by 1 becomes 2
    // by 1, from the first four pixels.
    const size_t right = from.width > 1 ? 4 : 0;
    const size_t below = from.height > 1 ? size_t(from.width) * 4 : 0;
    for (int y = 0; y < half.height; ++y) {
        const uint8_t* source = from.at(0, 2 * y);
        uint8_t* target = half.at(0, y);
        // The 2 added before dividing rounds to the nearest: 10, 10, 11 and 11 make 42, and 44 / 4
        // is 11.
        for (int x = 0; x < half.width; ++x, source += 8, target += 4)
            for (size_t i = 0; i < 4; ++i)
                target[i] =
                    uint8_t((source[i] + source[i + right] + source[i + below] + source[i + right + below] + 2) / 4);
    }
    return half;
}

} // namespace

// Runs on a worker too, so it must stay static and touch no storage. The alpha is multiplied in
// before halving; otherwise the colours of transparent pixels would bleed into the smaller levels.
TextureStorage::Pixels TextureStorage::prepare(platform::Bitmap bitmap, bool hasMipMaps) {
    bitmap.premultiply();
    Pixels prepared;
    // Every fourth byte is an alpha; the first one below 255 settles it.
    for (size_t i = 3; i < bitmap.pixels.size() && prepared.isOpaque; i += 4)
        prepared.isOpaque = bitmap.pixels[i] == 255;
    auto& levels = prepared.levels;
    levels.push_back(std::move(bitmap));
    // Goes on until both sides are 1: 8 by 2, 4 by 1, 2 by 1, 1 by 1.
    while (hasMipMaps && (levels.back().width > 1 || levels.back().height > 1))
        levels.push_back(halved(levels.back()));
    return prepared;
}

TextureStorage::TextureStorage(int width, int height, Options options)
    : _width(width), _height(height), _options(options), _hasMipMaps(options.hasMipMaps) {}

TextureStorage::~TextureStorage() {
    Gpu::release(*this);
}

void TextureStorage::setPixels(platform::Bitmap bitmap) {
    _width = bitmap.width;
    _height = bitmap.height;
    // An earlier picture may still be in preparation, and its result would replace this newer one.
    _preparation.reset();
    // 512 by 512 pixels are still halved right here; one more column sends them to a worker.
    // Without mip maps any size is taken at once.
    if (!_options.hasMipMaps || bitmap.pixels.size() <= MOST_BYTES_HALVED_AT_ONCE) {
        take(prepare(std::move(bitmap), _options.hasMipMaps));
        return;
    }
    // Until `take` runs, the old levels stay, though the size is already the new one. The callback
    // holds a bare `this`, so it must not outlive the storage.
    _preparation = platform::Workers::run<Pixels>(
        [bitmap = std::move(bitmap)]() mutable { return prepare(std::move(bitmap), true); },
        [this](Pixels pixels) { take(std::move(pixels)); });
}

void TextureStorage::take(Pixels pixels) {
    forgetContent();
    // Set anew, because blocks or `adapt` may have switched it off for the picture before.
    _hasMipMaps = _options.hasMipMaps;
    _hasStraightAlpha = _hasSeparateAlpha = false;
    _levels = std::move(pixels.levels);
    startUpload(pixels.isOpaque);
}

// Needs at least one level, the largest first. Levels missing from the picture are not computed:
// unless all are there, only the first is kept.
void TextureStorage::setBlocks(BlockPicture picture) {
    _preparation.reset();
    forgetContent();
    _width = picture.levels[0].width;
    _height = picture.levels[0].height;
    _hasMipMaps = _options.hasMipMaps && picture.hasAllLevels();
    _hasStraightAlpha = picture.hasAlpha() && !picture.isPremultiplied;
    _hasSeparateAlpha = picture.hasSeparateAlpha();
    _blockFormat = picture.format;
    const bool isOpaque = !picture.hasAlpha();
    _blocks = std::move(picture.levels);
    if (!_hasMipMaps)
        _blocks.resize(1);
    startUpload(isOpaque);
}

void TextureStorage::setContent(PictureContent content) {
    if (auto* blocks = std::get_if<BlockPicture>(&content))
        setBlocks(std::move(*blocks));
    else
        setPixels(std::move(std::get<platform::Bitmap>(content)));
}

void TextureStorage::startUpload(bool isOpaque) {
    if (_isUploaded && _isOpaque != isOpaque)
        DisplayObject::allChanged(); // Who shows it was drawn without looking at what lies below, or the other way
                                     // round.
    _isOpaque = isOpaque;
    _hasPixels = true;
    // Must come before `_isUploaded` is cleared. With `|=` the mark survives a second replacement
    // that arrives before the first is uploaded.
    _isChanged |= _isUploaded;
    _isUploaded = false;
    // A half finished upload starts over, as its levels and rows belong to the old picture.
    _nextLevel = 0;
    _nextRow = 0;
    Gpu::enqueueUpload(*this);
}

// Clears both kinds, since `levelCount` takes the longer list and would count leftovers of the
// other.
void TextureStorage::forgetContent() {
    _levels.clear();
    _blocks.clear();
}

void TextureStorage::adapt(int mostPixels, bool takesAllSizes) {
    // Blocks can't be halved here, so the last level stays even when it is too large.
    while (_blocks.size() > 1 && std::max(_blocks[0].width, _blocks[0].height) > mostPixels)
        _blocks.erase(_blocks.begin());
    // With a limit of 2048, a lone level of 5000 by 100 is halved to 2500 by 50 and then to 1250
    // by 25. `_width` and `_height` keep the original size.
    while (!_levels.empty() && std::max(_levels[0].width, _levels[0].height) > mostPixels) {
        if (_levels.size() == 1)
            _levels.push_back(halved(_levels[0]));
        _levels.erase(_levels.begin());
    }
    const auto isPower = [](int side) { return std::has_single_bit(unsigned(side)); };
    // Blocks leave here as well, because `_levels` is empty for them.
    if (takesAllSizes || _levels.empty() || (isPower(_levels[0].width) && isPower(_levels[0].height)))
        return;
    _levels.resize(1); // With smaller ones it would be black.
    _hasMipMaps = false;
    _options.isRepeated = false;
}

void TextureStorage::makeDrawable() {
    _isDrawable = true;
}

Texture::Texture(std::shared_ptr<TextureStorage> storage, double scale)
    : _storage(std::move(storage)), _area{0, 0, double(_storage->width()), double(_storage->height())},
      _size{0, 0, _area.width / scale, _area.height / scale} {
    mapRegion();
}

Texture::Texture(const std::shared_ptr<const Texture>& parent, const Region& region)
    : _storage(parent->_storage), _area{parent->_area.x + region.area.x, parent->_area.y + region.area.y,
                                      region.area.width, region.area.height},
      _isRotated(region.isRotated) {
    // A region is told in pixels and measured like its parent.
    const double scale = parent->_area.width > 0 ? parent->_size.width / parent->_area.width : 1;
    const auto scaled = [&](const Rectangle& r) {
        return Rectangle{r.x * scale, r.y * scale, r.width * scale, r.height * scale};
    };
    // If the parent shows 200 pixels as 100, a region of 60 by 58 measures 30 by 29. Lying on its
    // side it becomes 29 by 30, as `_size` is upright; the frame is upright already and is not
    // swapped.
    _size = scaled({0, 0, region.area.width, region.area.height});
    _frame = scaled(region.frame);
    if (_isRotated)
        std::swap(_size.width, _size.height);
    mapRegion();
}

void Texture::mapRegion() {
    // Relative, so that it holds whatever size the pixels turn out to have.
    const double width = std::max(1, _storage->width());
    const double height = std::max(1, _storage->height());
    // In a storage 512 wide, an area at 128 with a width of 64 gives 0.25 and 0.125.
    _left = _area.x / width;
    _top = _area.y / height;
    _across = _area.width / width;
    _down = _area.height / height;
}

std::shared_ptr<Texture> Texture::fromColor(int width, int height, uint32_t argb) {
    platform::Bitmap bitmap(width, height);
    // The bytes go in as red, green, blue, alpha, with the alpha not multiplied in yet; `prepare`
    // does that. 0x80FF0000 becomes 255, 0, 0, 128.
    for (size_t i = 0; i < bitmap.pixels.size(); i += 4) {
        bitmap.pixels[i] = uint8_t(argb >> 16);
        bitmap.pixels[i + 1] = uint8_t(argb >> 8);
        bitmap.pixels[i + 2] = uint8_t(argb);
        bitmap.pixels[i + 3] = uint8_t(argb >> 24);
    }
    return fromBitmap(std::move(bitmap));
}

std::shared_ptr<Texture> Texture::fromBitmap(platform::Bitmap bitmap, TextureStorage::Options options) {
    auto texture = empty(bitmap.width, bitmap.height, options);
    texture->storage()->setPixels(std::move(bitmap));
    return texture;
}

std::shared_ptr<Texture> Texture::ofUnknownSize(TextureStorage::Options options) {
    // An area of 1 by 1 in a storage of that size maps to the fractions 0 to 1, which cover the
    // whole picture whatever size arrives later.
    const auto texture = empty(1, 1, options);
    texture->_takesSize = true;
    return texture;
}

std::shared_ptr<Texture> Texture::empty(int width, int height, TextureStorage::Options options) {
    return std::make_shared<Texture>(std::make_shared<TextureStorage>(width, height, options));
}

} // namespace display
