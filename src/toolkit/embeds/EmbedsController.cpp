#include "toolkit/embeds/EmbedsController.h"

#include "corelib/Logger.h"
#include "platform/Error.h"
#include "platform/Files.h"

namespace toolkit {

using platform::FileRoot;
using platform::Files;

namespace {

constexpr size_t HEADER_SIZE = 32;
constexpr int64_t SMALLEST_FILE = 11;

std::string inAssets(const std::string& path) {
    return "assets/" + path;
}

} // namespace

EmbedsController& EmbedsController::getInstance() {
    static const auto instance = platform::create<EmbedsController>();
    return *instance;
}

void EmbedsController::check(const std::string& path) const {
    if (!_paths.contains(path))
        throw platform::Error("No file of this name comes with the program: " + path);
}

display::TexturePtr EmbedsController::loadTexture(const std::string& path, platform::Callback<void(bool)> handler) {
    if (!_paths.contains(path))
        handler(false); // Who waits is told, whoever catches.
    check(path);
    const auto header = Files::read(FileRoot::APPLICATION, inAssets(path), HEADER_SIZE);
    const auto size = header ? platform::pngSize(*header) : std::nullopt;
    if (!size) {
        corelib::Logger::logError(this, "No picture: " + path);
        handler(false);
        return nullptr;
    }
    const auto texture = display::Texture::empty(size->width, size->height, {.keepsPixels = false});
    const auto& storage = texture->storage();
    loadInto(storage, path, std::move(handler));
    storage->setRestoreHandler(whileAlive([this, path, storage = std::weak_ptr(storage)] {
        if (const auto alive = storage.lock())
            loadInto(alive, path, {});
    }));
    return texture;
}

void EmbedsController::loadInto(const std::shared_ptr<display::TextureStorage>& storage, const std::string& path,
    platform::Callback<void(bool)> handler) {
    loadBitmap(path, whileAlive([storage, handler](std::optional<platform::Bitmap>& bitmap) {
        const bool isLoaded = bitmap.has_value();
        if (isLoaded)
            storage->setPixels(std::move(*bitmap));
        handler(isLoaded);
    }));
}

void EmbedsController::loadBitmap(const std::string& path, BitmapHandler handler) {
    check(path);
    // Read and decoded on workers, one after the other. Each step holds itself until it is done.
    const auto reading = std::make_shared<platform::Loop::Registration>();
    *reading = Files::readLater(FileRoot::APPLICATION, inAssets(path),
        whileAlive([this, path, handler, reading](
                       std::optional<std::string>& bytes) { decode(path, bytes.value_or(""), handler); }));
}

void EmbedsController::decode(const std::string& path, std::string bytes, BitmapHandler handler) {
    const auto decoding = std::make_shared<platform::Loop::Registration>();
    *decoding = platform::decodePictureLater(
        std::move(bytes), whileAlive([this, path, handler, decoding](std::optional<platform::Bitmap>& bitmap) {
            if (!bitmap)
                corelib::Logger::logError(this, "Missing or damaged picture: " + path);
            handler(bitmap);
        }));
}

std::optional<std::string> EmbedsController::loadRawBytesData(const std::string& path) {
    check(path);
    if (Files::size(FileRoot::APPLICATION, inAssets(path)) < SMALLEST_FILE) {
        corelib::Logger::logError(this, "No file: " + path);
        return std::nullopt;
    }
    return Files::read(FileRoot::APPLICATION, inAssets(path));
}

} // namespace toolkit
