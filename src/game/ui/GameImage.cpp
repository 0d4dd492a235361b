#include "game/ui/GameImage.h"

#include "game/assets/GameTexturesManager.h"
#include "game/dictionary/DictionariesManager.h"

namespace game::ui {

using dictionary::DictionariesManager;

toolkit::TexturePtr textureOf(const std::string& key) {
    return assets::GameTexturesManager::getInstance().getTextureByDicKey(key);
}

toolkit::TexturePtr textureOfLink(const std::string& dicLink) {
    return assets::GameTexturesManager::getInstance().getTextureByDicLink(dicLink);
}

GameImage::GameImage(const std::string& textureKey)
    : SmartImage(textureKey.empty() ? nullptr : textureOf(textureKey)), _textureKey(textureKey) {}

void GameImage::initInstance() {
    SmartImage::initInstance();
    dic().addEventListener(DictionariesManager::PROCESSED, {this, &GameImage::update});
}

void GameImage::setTextureKey(const std::string& key) {
    _textureKey = key;
    update();
}

void GameImage::update() {
    if (!_textureKey.empty())
        SmartImage::setTexture(textureOf(_textureKey));
}

void GameImage::setTexture(toolkit::TexturePtr texture) {
    _textureKey.clear();
    SmartImage::setTexture(std::move(texture));
}

} // namespace game::ui
