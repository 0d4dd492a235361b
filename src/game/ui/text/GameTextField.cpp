#include "game/ui/text/GameTextField.h"

#include "game/dictionary/DictionariesManager.h"

namespace game::ui {

using dictionary::DictionariesManager;

void GameTextField::initInstance() {
    SmartTextField::initInstance();
    if (!_initialKey.empty())
        setTextKey(_initialKey);
}

void GameTextField::setTextKey(const std::string& key) {
    if (key == _textKey)
        return;
    setTextProvider(key.empty() ? TextProvider() : [key] { return dic().getText(key); });
    _textKey = key;
}

void GameTextField::setTextKey(const std::string& key, const std::string& number) {
    setTextProvider([key, number] { return dic().getText(key) + " " + number; });
}

void GameTextField::setTextProvider(TextProvider provider) {
    _textKey.clear();
    _provider = std::move(provider);
    auto& dictionaries = dic();
    if (_provider) {
        dictionaries.addEventListener(DictionariesManager::PROCESSED, {this, &GameTextField::update});
        update();
    } else {
        dictionaries.removeEventListener(DictionariesManager::PROCESSED, {this, &GameTextField::update});
    }
}

void GameTextField::update() {
    show(_provider());
}

void GameTextField::setText(const std::string& text) {
    if (_provider)
        setTextProvider(nullptr);
    show(text);
}

void AutoFitTextField::setTextFormat(const TextFormat& format) {
    _fullFormat = format;
    show(text());
}

void AutoFitTextField::show(const std::string& text) {
    setScaleX(1);
    GameTextField::setTextFormat(_fullFormat);
    GameTextField::show(text);
    while (width() > _maxWidth) {
        TextFormat smaller = textFormat();
        if (smaller.size <= MIN_FONT_SIZE) {
            setScaleX(_maxWidth / width());
            return;
        }
        smaller.size = std::max(MIN_FONT_SIZE, int(smaller.size * _maxWidth / width() - 1));
        GameTextField::setTextFormat(smaller);
        GameTextField::show(text);
    }
}

} // namespace game::ui
