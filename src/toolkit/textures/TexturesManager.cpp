#include "toolkit/textures/TexturesManager.h"

#include "corelib/Logger.h"
#include "corelib/StringUtil.h"
#include "display/FrameClock.h"
#include "platform/Guard.h"
#include "toolkit/embeds/EmbedsController.h"

#include <sstream>

namespace toolkit {

namespace {

std::shared_ptr<TexturesManager>& slot() {
    static std::shared_ptr<TexturesManager> instance;
    return instance;
}

double now() {
    return display::FrameClock::application().time();
}

} // namespace

TexturesManager& TexturesManager::getInstance() {
    if (!slot())
        slot() = platform::create<TexturesManager>();
    return *slot();
}

void TexturesManager::setInstance(std::shared_ptr<TexturesManager> manager) {
    slot() = std::move(manager);
}

TexturePtr TexturesManager::getEmpty() {
    const std::string id = "TextureManager.EmptyTexture";
    const TexturePtr known = find(id);
    return known ? known : store(id, Texture::fromColor(2, 2, 0), true, false);
}

TexturePtr TexturesManager::getTextureFromColor(int width, int height, uint32_t argb, bool isSaved) {
    const std::string id = std::to_string(width) + "-" + std::to_string(height) + "-" + std::to_string(argb);
    const TexturePtr known = find(id, isSaved);
    return known ? known : store(id, Texture::fromColor(width, height, argb), true, isSaved);
}

TexturePtr TexturesManager::getTextureFromBitmap(const std::string& id, platform::Bitmap bitmap, bool isSaved) {
    const TexturePtr known = find(id, isSaved);
    return known ? known : store(id, Texture::fromBitmap(std::move(bitmap)), true, isSaved);
}

TexturePtr TexturesManager::getTextureFromTexture(
    const std::string& id, const TexturePtr& texture, const std::optional<display::Rectangle>& region, bool isSaved) {
    if (const TexturePtr known = find(id, isSaved))
        return known;
    const display::Rectangle whole{0, 0, texture->region().width, texture->region().height};
    const Texture::Region part{region.value_or(whole), {}, false};
    return store(id, std::make_shared<Texture>(texture, part), isReady(texture), isSaved);
}

TexturePtr TexturesManager::getTextureFromEmbeds(const std::string& embedId, bool isSaved) {
    if (const TexturePtr known = find(embedId, isSaved))
        return known;
    // Owned here until the picture is in: a caller may let go of the texture at once.
    const auto loaded = std::make_shared<std::weak_ptr<const Texture>>();
    const TexturePtr texture = EmbedsController::getInstance().loadTexture(embedId, whileAlive([this, loaded](bool) {
        if (const auto alive = loaded->lock())
            setReady(alive);
    }));
    if (!texture)
        return nullptr;
    *loaded = texture;
    return store(embedId, texture, false, isSaved);
}

TexturePtr TexturesManager::find(const std::string& id, bool isSaved) {
    const auto known = _storageById.find(id);
    if (known == _storageById.end() || known->second.isGivenUp())
        return nullptr;
    TexturePtr texture = known->second.texture.lock();
    if (isSaved)
        known->second.saved = texture;
    return texture;
}

TexturePtr TexturesManager::store(
    const std::string& id, TexturePtr texture, bool isReady, bool isSaved, const std::shared_ptr<void>& loading) {
    if (_storageById.size() >= _dropUnusedAt)
        dropUnused();
    corelib::Logger::logDebug(this, "add: " + id);
    _idsByTexture[texture.get()] = id;
    _storageById[id] = {texture, isSaved ? texture : nullptr, isReady, false, {}, now()};
    if (loading)
        _storageById[id].loading = loading;
    return texture;
}

void TexturesManager::dropUnused() {
    std::erase_if(_idsByTexture, [this](const auto& known) {
        const auto entry = _storageById.find(known.second);
        return entry == _storageById.end() || entry->second.texture.expired();
    });
    std::erase_if(_storageById, [](const auto& entry) { return entry.second.texture.expired(); });
    _dropUnusedAt = 2 * _storageById.size() + 64;
}

// --- Readiness ---

TexturesManager::Entry* TexturesManager::entryOf(const Texture* texture) {
    const auto id = _idsByTexture.find(texture);
    const auto entry = id == _idsByTexture.end() ? _storageById.end() : _storageById.find(id->second);
    return entry == _storageById.end() || entry->second.texture.lock().get() != texture ? nullptr : &entry->second;
}

bool TexturesManager::isReady(const TexturePtr& texture) const {
    const auto* entry = const_cast<TexturesManager*>(this)->entryOf(texture.get());
    return !entry || entry->isReady;
}

void TexturesManager::addReadyCallback(const TexturePtr& texture, platform::Callback<void()> callback) {
    auto* entry = entryOf(texture.get());
    if (!entry) {
        callback();
        return;
    }
    entry->callbacks.push_back(std::move(callback));
    if (entry->isReady)
        scheduleCallbacks(_idsByTexture.at(texture.get()), *entry);
}

void TexturesManager::setReady(const TexturePtr& texture) {
    auto* entry = entryOf(texture.get());
    if (!entry)
        return;
    entry->isReady = true;
    scheduleCallbacks(_idsByTexture.at(texture.get()), *entry);
}

void TexturesManager::scheduleCallbacks(const std::string& id, Entry& entry) {
    if (entry.callbacks.empty() || std::exchange(entry.isCallScheduled, true))
        return;
    display::FrameClock::application().delayCall({this, [this, id] { runCallbacks(id); }});
}

void TexturesManager::runCallbacks(const std::string& id) {
    const auto known = _storageById.find(id);
    if (known == _storageById.end())
        return;
    known->second.isCallScheduled = false;
    // One that is added by a callback is served in the same run; with the texture the rest goes too.
    for (;;) {
        const auto entry = _storageById.find(id);
        if (entry == _storageById.end() || entry->second.callbacks.empty() || entry->second.texture.expired())
            return;
        const auto callback = std::move(entry->second.callbacks.back());
        entry->second.callbacks.pop_back();
        platform::Guard::run([&] { callback(); });
    }
}

std::vector<std::string> TexturesManager::statistics() const {
    std::vector<std::string> lines;
    for (const auto& [id, entry] : _storageById) {
        const auto texture = entry.texture.lock();
        if (!texture)
            continue;
        std::ostringstream line;
        line << id << ": " << texture->width() << "x" << texture->height()
             << ", holders: " << entry.texture.use_count() - 1 - (entry.saved ? 1 : 0)
             << ", age: " << corelib::StringUtil::secondsToTimeString(int64_t(now() - entry.storedAt))
             << (entry.saved ? ", saved" : "") << (entry.isReady ? "" : ", not ready");
        lines.push_back(line.str());
    }
    return lines;
}

} // namespace toolkit
