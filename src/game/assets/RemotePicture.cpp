#include "game/assets/RemotePicture.h"

#include "corelib/Logger.h"
#include "display/FrameClock.h"
#include "display/Gpu.h"
#include "game/assets/FileForm.h"
#include "platform/Files.h"
#include "platform/Guard.h"
#include "platform/Workers.h"
#include "services/AtfHelper.h"
#include "services/InternetAccessTester.h"
#include "services/files/MobileFilesManager.h"

#include <pugixml.hpp>

#include <array>
#include <set>

namespace game::assets {

using corelib::Logger;
using display::Texture;
using display::TexturePtr;
using display::TextureStorage;
using services::InternetAccessTester;

namespace {

// Between tries to get a picture that did not come, the last one again and again: its place on the screen is empty
// meanwhile.
constexpr std::array RETRY_SECONDS{5, 15, 60, 300};

bool isAsAnnounced(const display::PictureContent& picture, const TextureStorage& storage) {
    const auto [width, height] = sizeOf(picture);
    return width == storage.width() && height == storage.height();
}

/// Brings one picture into its texture: at first, after every lost context, and again and again when it does not come.
/// Lives with the texture, and until whoever waits has been told.
class RemotePicture : public platform::Object {
public:
    /// If nobody does so already.
    void load(bool isUrgent, const platform::Callback<void()>& handler = {});
    /// It did not come and waits for its next try: that begins now.
    void hurry();

protected:
    RemotePicture(const TexturePtr& texture, const std::string& url, services::FileBytes kept = nullptr)
        : _texture(texture), _file(url), _kept(std::move(kept)) {}

private:
    struct Reading {
        std::optional<display::PictureContent> picture;
        std::string error;
    };
    /// One way from the first request to the end. A program that ends takes it along.
    struct Loading {
        bool isUrgent;
        platform::Callback<void()> handler;
        platform::Loop::Registration reading = {};
    };
    using LoadingPtr = std::shared_ptr<Loading>;

    std::shared_ptr<RemotePicture> self() { return std::static_pointer_cast<RemotePicture>(shared_from_this()); }
    void fetch(const LoadingPtr& loading);
    void read(const LoadingPtr& loading, const services::FileBytes& bytes);
    void finish(const LoadingPtr& loading, Reading& reading);
    void fill(TextureStorage& storage, display::PictureContent picture, const platform::Callback<void()>& handler);
    void handleFailure(const LoadingPtr& loading, bool hasCome, const std::string& reason);
    void tryAgainLater();

    std::weak_ptr<const Texture> _texture;
    FileForm _file;
    services::FileBytes _kept; ///< Where nobody else has it any more.
    std::weak_ptr<Loading> _loading;
    size_t _failedTries = 0;
    display::Scheduled _nextTry;
};

/// Pictures that did not come. They need not wait for their time when there is new hope.
class MissingPictures : public platform::Object {
public:
    static MissingPictures& getInstance() {
        static const auto instance = platform::create<MissingPictures>();
        return *instance;
    }
    void add(const std::shared_ptr<RemotePicture>& picture) {
        std::erase_if(_pictures, [](const auto& known) { return known.expired(); });
        _pictures.push_back(picture);
        // Both may be others than the last time: tests and programs end theirs.
        auto& internet = InternetAccessTester::getInstance();
        internet.addEventListener(
            InternetAccessTester::EVENT_INTERNET_ACCESS_LOST, {this, &MissingPictures::handleAccessLost});
        internet.addEventListener(
            InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, {this, &MissingPictures::handleAccess});
    }
    void hurry() {
        for (const auto& known : std::exchange(_pictures, {}))
            if (const auto picture = known.lock())
                picture->hurry();
    }

protected:
    MissingPictures() = default;

private:
    void handleAccessLost() { _isAccessLost = true; }
    /// Told after every good test: the one behind a failed download is no news.
    void handleAccess() {
        if (std::exchange(_isAccessLost, false))
            hurry();
    }

    std::vector<std::weak_ptr<RemotePicture>> _pictures;
    bool _isAccessLost = false;
};

void RemotePicture::load(bool isUrgent, const platform::Callback<void()>& handler) {
    if (!_loading.expired())
        return;
    _nextTry.stop();
    const auto loading = std::make_shared<Loading>(isUrgent, handler);
    _loading = loading;
    _file.choose();
    fetch(loading);
}

void RemotePicture::hurry() {
    if (_nextTry.isRunning())
        load(false);
}

void RemotePicture::fetch(const LoadingPtr& loading) {
    if (_kept) {
        read(loading, _kept);
        return;
    }
    services::FilesManager::getInstance().loadStaticFile(_file.url(),
        {[self = self(), loading](
             const std::string&, const services::FileBytes& bytes) { self->read(loading, bytes); }},
        {[self = self(), loading] { self->handleFailure(loading, false, "it did not come"); }},
        loading->isUrgent ? services::Urgency::FIRST : services::Urgency::NORMAL);
}

void RemotePicture::read(const LoadingPtr& loading, const services::FileBytes& bytes) {
    loading->reading = platform::Workers::run<Reading>(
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
        [self = self(), loading](Reading reading) { self->finish(loading, reading); });
}

void RemotePicture::finish(const LoadingPtr& loading, Reading& reading) {
    const auto texture = _texture.lock();
    if (!reading.picture)
        handleFailure(loading, true, reading.error);
    else if (!texture)
        loading->handler();
    else if (!_file.isPlain() && !isAsAnnounced(*reading.picture, *texture->storage()))
        handleFailure(loading, true, "it has another size than the atlas");
    else
        fill(*texture->storage(), std::move(*reading.picture), loading->handler);
}

/// It counts as loaded once it can be seen.
void RemotePicture::fill(
    TextureStorage& storage, display::PictureContent picture, const platform::Callback<void()>& handler) {
    _failedTries = 0;
    storage.setUploadedHandler([&storage, handler] {
        storage.setUploadedHandler({}); // It comes again with each context.
        handler();
    });
    storage.setContent(std::move(picture));
}

void RemotePicture::handleFailure(const LoadingPtr& loading, bool hasCome, const std::string& reason) {
    if (!services::FilesManager::isInstalled())
        return; // The program ends. The next one asks anew.
    Logger::logError("textures", "error loading texture: key: " + _file.url() + " - " + reason);
    if (_file.chooseNext(hasCome)) {
        fetch(loading);
        return;
    }
    tryAgainLater();
    loading->handler();
}

void RemotePicture::tryAgainLater() {
    const int seconds = RETRY_SECONDS[std::min(_failedTries++, RETRY_SECONDS.size() - 1)];
    _nextTry = display::FrameClock::application().delayCall({this, [this] { load(false); }}, seconds);
    MissingPictures::getInstance().add(self());
}

} // namespace

void loadInto(const TexturePtr& texture, const std::string& url, bool isUrgent, platform::Callback<void()> handler) {
    const auto picture = platform::create<RemotePicture>(texture, url);
    texture->storage()->setRestoreHandler({[picture] { picture->load(true); }});
    picture->load(isUrgent, handler);
}

void hurryMissingPictures() {
    MissingPictures::getInstance().hurry();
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
        loadInto(whole, _url, isUrgent, [self = std::static_pointer_cast<RemoteAtlas>(shared_from_this()), loading] {
            if (self->_loading.lock() == loading) // Else it was given up, and is asked for anew.
                self->handleLoaded();
        });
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

void RemoteAtlas::giveWay() {
    const auto whole = _whole.lock();
    for (const std::string& url : std::set{_url, services::AtfHelper::getInstance().modifyUrl(_url)}) {
        const bool isStored = services::MobileFilesManager::nameStoredVersion(url);
        if (!isStored || !whole || !whole->storage()->hasPixels())
            continue;
        auto bytes = platform::Files::read(platform::FileRoot::STORAGE, services::FileRequestData::cleanUrl(url));
        if (!bytes)
            continue;
        const auto picture =
            platform::create<RemotePicture>(whole, url, std::make_shared<const std::string>(std::move(*bytes)));
        whole->storage()->setRestoreHandler({[picture] { picture->load(true); }});
    }
}

void RemoteAtlas::handleLoaded() {
    _isLoaded = true;
    for (const auto& [texture, handler] : std::exchange(_waiting, {}))
        if (const auto alive = texture.lock())
            platform::Guard::run([&] { handler(alive); });
}

} // namespace game::assets
