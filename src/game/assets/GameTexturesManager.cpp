#include "game/assets/GameTexturesManager.h"

#include "corelib/Logger.h"
#include "corelib/console/Console.h"
#include "game/assets/AssetLink.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/navigation/ScreenManager.h"
#include "proto/dictionary/media.pb.h"
#include "services/AtfHelper.h"

namespace game::assets {

using corelib::Logger;
using dictionary::DictionariesManager;
using display::Texture;
using display::TexturePtr;

namespace {

/// What is seen where there is no such picture: another one that any content has, or an even colour. What is laid out
/// round the picture needs its size.
struct Substitute {
    const char* key = "";
    int width = 1;
    int height = 1;
    uint32_t argb = 0;
};

/// Ornaments that this client has added: content made for others lacks them.
const std::map<std::string_view, Substitute> ORNAMENTS{{"combat.field_bg", {}}, {"combat.timer_bg", {}},
    {"combat.progressbar_bg", {.width = 199, .height = 27, .argb = 0x80000000}}, {"combat.count_bg", {}},
    {"matcher.shade", {}}, {"matcher.ribbon", {}}, {"matcher.fog", {}}, {"matcher.timer", {}}, {"avatar_info.dusk", {}},
    {"card.rim", {}}, {"rewards.halo", {}}, {"mini_ratings.cup", {}}, {"settings.emblem.main", {}},
    {"settings.emblem.nick", {}}, {"settings.emblem.promo", {}}, {"settings.emblem.merge", {}},
    {"news.emblem.gift", {}}, {"news.emblem.story", {}}, {"pve_dialogue.band", {}}, {"rating.shade", {}},
    {"rating.progress_line", {}}, {"tournament.frame", {}}, {"daily_quests.progressbar", {.key = "progressbar.line"}}};

} // namespace

GameTexturesManager& GameTexturesManager::getInstance() {
    static const auto instance = [] {
        const auto made = platform::create<GameTexturesManager>();
        setInstance(made);
        return made;
    }();
    return *instance;
}

void GameTexturesManager::initInstance() {
    auto& dictionaries = dic();
    dictionaries.addEventListener(DictionariesManager::PROCESSED, {this, &GameTexturesManager::updateAtlases}, 1);
    updateAtlases();
    navigation::ScreenManager::getInstance().addEventListener(
        navigation::ScreenManager::SCREEN_CHANGED, {this, [] { hurryMissingPictures(); }});
    corelib::Console::registerCommand("tm", whileAlive([this](const corelib::Console::Arguments& words) {
        if (words.size() != 1 || words[0] != "stats")
            return false;
        std::string list;
        for (const auto& line : statistics())
            list += "\n - " + line;
        Logger::logInfo(this, "textures:" + list);
        return true;
    }));
}

/// Textures that are held keep the atlas that they come from: one that is the same as before stays, or its pixels would
/// be there twice.
void GameTexturesManager::updateAtlases() {
    const auto former = std::exchange(_atlases, {});
    for (const auto& record : dic().atlases()) {
        const std::string url = record->path() + "atlas.png?v=" + std::to_string(record->version());
        const auto known = former.find(record->path());
        if (known != former.end() && known->second->url() == url) {
            _atlases.insert(*known);
            continue;
        }
        if (known != former.end())
            known->second->giveWay();
        _atlases[record->path()] = platform::create<RemoteAtlas>(url, record->atlas_data());
    }
}

std::string GameTexturesManager::atlasUrlOf(const std::string& key) const {
    const auto link = AssetLink::parse(dic().getArt(key));
    const auto* atlas = link ? findAtlas(RemoteAtlas::Place::of(link->path)) : nullptr;
    return atlas ? services::AtfHelper::getInstance().modifyUrl(atlas->url()) : "";
}

TexturePtr GameTexturesManager::errorTexture(const std::string& reason) {
    Logger::logError(this, reason);
    return getTextureFromColor(30, 30, 0xFFFF0000);
}

RemoteAtlas* GameTexturesManager::findAtlas(const RemoteAtlas::Place& place) const {
    const auto atlas = _atlases.find(place.folder);
    return atlas != _atlases.end() && atlas->second->contains(place.name) ? atlas->second.get() : nullptr;
}

TexturePtr GameTexturesManager::getTextureByDicKey(const std::string& key, TextureOptions options) {
    if (key.empty())
        return errorTexture("no dicKey passed");
    const auto& dictionaries = dic();
    if (const std::string link = dictionaries.getArt(key); !link.empty())
        return getTextureByDicLink(link, options);
    if (const TexturePtr known = find(key, options.isSaved))
        return known;
    for (const std::string& folder : {std::string("common"), dictionaries.getCurrentLangCode()}) {
        const auto place = RemoteAtlas::Place::of("assets/" + folder + "/" + key);
        if (auto* atlas = findAtlas(place))
            return storeRegion(key, *atlas, place.name, options);
    }
    if (const auto ornament = ORNAMENTS.find(key); ornament != ORNAMENTS.end()) {
        const auto& [otherKey, width, height, argb] = ornament->second;
        return *otherKey ? getTextureByDicKey(otherKey, options) : getTextureFromColor(width, height, argb);
    }
    return errorTexture("no atlas for key: " + key);
}

TexturePtr GameTexturesManager::getTextureByDicLink(const std::string& text, TextureOptions options) {
    const auto link = AssetLink::parse(text);
    if (!link)
        return errorTexture(text.empty() ? "no dicLink passed" : "can not parse data for dicLink: " + text);
    const auto place = RemoteAtlas::Place::of(link->path);
    auto* atlas = findAtlas(place);
    // Asked for before its atlas was known, it may be a file that does not exist.
    const bool isElsewhereNow = atlas && _loadedAlone.erase(link->path) > 0;
    if (const TexturePtr known = isElsewhereNow ? nullptr : find(link->path, options.isSaved))
        return known;
    if (atlas)
        return storeRegion(link->path, *atlas, place.name, options);
    _loadedAlone.insert(link->path);
    const display::TextureStorage::Options settings{
        .isRepeated = options.isRepeated, .hasMipMaps = options.hasMipMaps, .keepsPixels = false};
    const bool isSizeKnown = link->width > 0 && link->height > 0;
    return storePicture(link->path, link->url(),
        isSizeKnown ? Texture::empty(link->width, link->height, settings) : Texture::ofUnknownSize(settings), options);
}

bool GameTexturesManager::isDicLink(std::string_view text) {
    return AssetLink::parse(text).has_value();
}

TexturePtr GameTexturesManager::getTextureByPath(const std::string& path) {
    const TexturePtr known = find(path);
    return known ? known : storePicture(path, path, Texture::ofUnknownSize({.keepsPixels = false}), {.isUrgent = true});
}

TexturePtr GameTexturesManager::storeRegion(
    const std::string& id, RemoteAtlas& atlas, const std::string& name, TextureOptions options) {
    const auto texture = atlas.texture(name, options.isUrgent, {this, &GameTexturesManager::setReady});
    return store(id, texture, atlas.isLoaded(), options.isSaved, atlas.loading());
}

TexturePtr GameTexturesManager::storePicture(
    const std::string& id, const std::string& url, std::shared_ptr<Texture> texture, TextureOptions options) {
    const auto loading = std::make_shared<int>();
    const auto stored = store(id, std::move(texture), false, options.isSaved, loading);
    loadInto(stored, url, options.isUrgent, whileAlive([this, loaded = std::weak_ptr(stored), loading] {
        if (const auto alive = loaded.lock())
            setReady(alive);
    }));
    return stored;
}

} // namespace game::assets
