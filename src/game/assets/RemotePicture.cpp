#include "game/assets/RemotePicture.h"

#include "corelib/Logger.h"
#include "display/FrameClock.h"
#include "display/Gpu.h"
#include "platform/Files.h"
#include "platform/Guard.h"
#include "platform/Workers.h"
#include "services/AtfHelper.h"
#include "services/files/FileRequestData.h"
#include "services/files/FilesManager.h"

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

bool isAsAnnounced(const display::PictureContent& picture, const TextureStorage& storage) {
    const auto [width, height] = sizeOf(picture);
    return width == storage.width() && height == storage.height();
}

/// One try to bring a picture into its texture, first in the form that GPUs take as it is, if there may be one. It
/// lives until the handler has been told.
class Loading : public platform::Object {
public:
    void start() { fetch(services::AtfHelper::getInstance().modifyUrl(_url)); }

protected:
    Loading(const TexturePtr& texture, std::string url, bool isUrgent, platform::Callback<void()> handler,
        size_t failedTries)
        : _texture(texture), _url(std::move(url)), _isUrgent(isUrgent), _handler(std::move(handler)),
          _failedTries(failedTries) {}

private:
    struct Reading {
        std::optional<display::PictureContent> picture;
        std::string error;
    };

    std::shared_ptr<Loading> self() { return std::static_pointer_cast<Loading>(shared_from_this()); }
    void fetch(const std::string& url);
    void read(const services::FileBytes& bytes);
    void finish(Reading& reading);
    void fill(TextureStorage& storage, display::PictureContent picture);
    void handleFailure(const std::string& reason);
    void tryAgainLater();

    std::weak_ptr<const Texture> _texture;
    std::string _url;
    std::string _triedUrl; ///< This one, or the same picture in another form.
    bool _isUrgent;
    platform::Callback<void()> _handler;
    size_t _failedTries;
    platform::Loop::Registration _reading;
};

void Loading::fetch(const std::string& url) {
    _triedUrl = url;
    services::FilesManager::getInstance().loadStaticFile(url,
        {[self = self()](const std::string&, const services::FileBytes& bytes) { self->read(bytes); }},
        {[self = self()] { self->handleFailure("it did not come"); }},
        _isUrgent ? services::Urgency::FIRST : services::Urgency::NORMAL);
}

void Loading::read(const services::FileBytes& bytes) {
    _reading = platform::Workers::run<Reading>(
        [bytes, formats = display::Gpu::blockFormats()]() -> Reading {
            try {
                auto picture = display::readPicture(*bytes, formats);
                if (auto* pixels = std::get_if<platform::Bitmap>(&picture))
                    pixels->premultiply();
                return {std::move(picture), ""};
            } catch (const std::exception& error) {
                return {std::nullopt, error.what()};
            }
        },
        [self = self()](Reading reading) { self->finish(reading); });
}

void Loading::finish(Reading& reading) {
    _reading.reset();
    const auto texture = _texture.lock();
    if (!reading.picture)
        handleFailure(reading.error);
    else if (!texture)
        _handler();
    else if (_triedUrl != _url && !isAsAnnounced(*reading.picture, *texture->storage()))
        handleFailure("it has another size than the atlas");
    else
        fill(*texture->storage(), std::move(*reading.picture));
}

/// It counts as loaded once it can be seen.
void Loading::fill(TextureStorage& storage, display::PictureContent picture) {
    storage.setUploadedHandler([&storage, handler = _handler] {
        storage.setUploadedHandler({}); // It comes again with each context.
        handler();
    });
    storage.setContent(std::move(picture));
}

void Loading::handleFailure(const std::string& reason) {
    Logger::logError("textures", "error loading texture: key: " + _triedUrl + " - " + reason);
    // It may lie damaged in the storage, where nobody would ever look at it again.
    const std::string path = services::FileRequestData::cleanUrl(_triedUrl);
    if (platform::Files::isSafePath(path))
        platform::Files::remove(path);
    if (_triedUrl != _url) {
        fetch(_url);
        return;
    }
    tryAgainLater();
    _handler();
}

void Loading::tryAgainLater() {
    if (_failedTries >= RETRY_SECONDS.size())
        return;
    const auto retry = [texture = _texture, url = _url, failedTries = _failedTries + 1] {
        if (const auto alive = texture.lock())
            platform::create<Loading>(alive, url, false, platform::Callback<void()>(), failedTries)->start();
    };
    display::FrameClock::application().delayCall(retry, RETRY_SECONDS[_failedTries]);
}

} // namespace

void loadInto(const TexturePtr& texture, const std::string& url, bool isUrgent, platform::Callback<void()> handler) {
    platform::create<Loading>(texture, url, isUrgent, std::move(handler), size_t(0))->start();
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
        _loading.reset();
    }
    if (!_isLoaded && _loading.expired()) { // A program that ended has taken it along.
        Logger::logInfo(this, "load atlas " + _url);
        const auto loading = std::make_shared<int>();
        _loading = loading;
        // A new dictionary may take our place before the picture is in: those who wait must hear of it all the same.
        loadInto(whole, _url, isUrgent,
            [self = std::static_pointer_cast<RemoteAtlas>(shared_from_this()), loading] { self->handleLoaded(); });
    }
    const auto place = _layout->region(name);
    // The region holds the whole: that is gone when nobody shows any of it, though somebody may still remember the
    // region weakly.
    const auto* region = new Texture(whole, {place->region(), place->frame(), place->isRotated()});
    const TexturePtr texture(region, [whole](const Texture* dying) mutable {
        delete dying;
        whole.reset();
    });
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
