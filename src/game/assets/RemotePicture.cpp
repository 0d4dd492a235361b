#include "game/assets/RemotePicture.h"

#include "corelib/Logger.h"
#include "display/FrameClock.h"
#include "platform/Files.h"
#include "platform/Guard.h"
#include "services/SmartLoader.h"
#include "services/files/FileRequestData.h"

#include <pugixml.hpp>

#include <array>

namespace game::assets {

using corelib::Logger;
using display::Texture;
using display::TexturePtr;
using display::TextureStorage;

namespace {

// Between tries to get a picture that did not come: its place on the screen is empty meanwhile.
constexpr std::array RETRY_SECONDS{5, 15, 60, 300};

void loadInto(const TexturePtr& texture, const std::string& url, bool isUrgent, platform::Callback<void()> handler,
    size_t failedTries);

/// It counts as loaded once it can be seen.
void fill(TextureStorage& storage, platform::Bitmap bitmap, const platform::Callback<void()>& handler) {
    storage.setUploadedHandler([&storage, handler] {
        storage.setUploadedHandler({}); // It comes again with each context.
        handler();
    });
    storage.setPixels(std::move(bitmap));
}

void handleFailure(const std::weak_ptr<const Texture>& texture, const std::string& url, size_t failedTries) {
    Logger::logError("textures", "error loading texture: key: " + url);
    // It may lie damaged in the storage, where nobody would ever look at it again.
    const std::string path = services::FileRequestData::cleanUrl(url);
    if (platform::Files::isSafePath(path))
        platform::Files::remove(path);
    if (failedTries < RETRY_SECONDS.size())
        display::FrameClock::application().delayCall(
            [texture, url, failedTries] {
                if (const auto alive = texture.lock())
                    loadInto(alive, url, false, {}, failedTries + 1);
            },
            RETRY_SECONDS[failedTries]);
}

void loadInto(const TexturePtr& texture, const std::string& url, bool isUrgent, platform::Callback<void()> handler,
    size_t failedTries) {
    const std::weak_ptr<TextureStorage> awaited = texture->storage();
    services::SmartLoader::loadStaticFile(url, {[awaited, handler](const std::string&, platform::Bitmap& bitmap) {
        if (const auto storage = awaited.lock())
            fill(*storage, std::move(bitmap), handler);
        else
            handler();
    }},
        {[texture = std::weak_ptr(texture), handler, url, failedTries] {
            handleFailure(texture, url, failedTries);
            handler();
        }},
        {.primarily = isUrgent});
}

} // namespace

void loadInto(const TexturePtr& texture, const std::string& url, bool isUrgent, platform::Callback<void()> handler) {
    loadInto(texture, url, isUrgent, std::move(handler), 0);
    texture->storage()->setRestoreHandler({[texture = std::weak_ptr(texture), url] {
        if (const auto alive = texture.lock())
            loadInto(alive, url, true, {});
    }});
}

RemoteAtlas::Place RemoteAtlas::Place::of(const std::string& path) {
    const size_t nameBegin = path.rfind('/') + 1; // 0 without a folder.
    std::string name = path.substr(nameBegin);
    if (const size_t dot = name.rfind('.'); dot != std::string::npos && dot > 0)
        name.resize(dot);
    return {path.substr(0, nameBegin), name};
}

void RemoteAtlas::initInstance() {
    pugi::xml_document document;
    if (!document.load_string(_description.c_str())) {
        Logger::logError(this, "The atlas has no readable description: " + _url);
        return;
    }
    const auto root = document.first_child();
    const int width = std::clamp(root.attribute("width").as_int(), 1, 8192);
    const int height = std::clamp(root.attribute("height").as_int(), 1, 8192);
    _layout = std::make_unique<display::TextureAtlas>(Texture::empty(width, height), _description);
    _description.clear();
}

TexturePtr RemoteAtlas::texture(const std::string& name, bool isUrgent, const ReadyHandler& handler) {
    TexturePtr whole = _whole.lock();
    if (!whole) {
        const auto& storage = *_layout->texture()->storage();
        whole = Texture::empty(storage.width(), storage.height(), {.hasMipMaps = true, .keepsPixels = false});
        _whole = whole;
        _isLoaded = false;
        Logger::logInfo(this, "load atlas " + _url);
        // A new dictionary may take our place before the picture is in: those who wait must hear of it all the same.
        loadInto(whole, _url, isUrgent,
            [self = std::static_pointer_cast<RemoteAtlas>(shared_from_this())] { self->handleLoaded(); });
    }
    const auto place = _layout->region(name);
    // The region holds the whole: that is gone when nobody shows any of it.
    const auto* region = new Texture(whole, {place->region(), place->frame(), place->isRotated()});
    const TexturePtr texture(region, [whole](const Texture* dying) { delete dying; });
    if (!_isLoaded)
        _waiting.emplace_back(texture, handler);
    return texture;
}

void RemoteAtlas::handleLoaded() {
    _isLoaded = true;
    for (const auto& [texture, handler] : std::exchange(_waiting, {}))
        if (const auto alive = texture.lock())
            platform::Guard::run([&] { handler(alive); });
}

} // namespace game::assets
