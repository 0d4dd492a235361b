#pragma once

#include "game/fonts/BitmapTextFormats.h"
#include "toolkit/text/SmartTextField.h"

#include <functional>

namespace game::ui {

using fonts::BitmapTextFormats;
using fonts::TextColors;
using toolkit::TextFormat;

/// A text of the game. One that was given by its key follows the player's language.
class GameTextField : public toolkit::SmartTextField {
public:
    /// Empty: the text stays as it was given.
    const std::string& textKey() const { return _textKey; }
    void setTextKey(const std::string& key);
    /// With a number behind it: "Level 5".
    void setTextKey(const std::string& key, const std::string& number);
    /// For texts that are put together: asked again with each new dictionary.
    using TextProvider = std::function<std::string()>;
    void setTextProvider(TextProvider provider);
    /// As it stands, whatever language comes.
    void setText(const std::string& text) override;

protected:
    explicit GameTextField(const TextFormat& format = defaultTextFormat, std::string textKey = {})
        : SmartTextField(format), _initialKey(std::move(textKey)) {}
    void initInstance() override;

    virtual void show(const std::string& text) { SmartTextField::setText(text); }

private:
    void update();

    std::string _initialKey;
    std::string _textKey;
    TextProvider _provider;
};

/// Never wider than it may be: what is longer is written smaller, and squeezed in the end.
class AutoFitTextField : public GameTextField {
public:
    static constexpr int MIN_FONT_SIZE = 16;

    /// The size that texts have when they fit.
    void setTextFormat(const TextFormat& format) override;

protected:
    explicit AutoFitTextField(double maxWidth, const TextFormat& format = defaultTextFormat, std::string textKey = {})
        : GameTextField(format, std::move(textKey)), _maxWidth(maxWidth), _fullFormat(format) {}
    void show(const std::string& text) override;

private:
    double _maxWidth;
    TextFormat _fullFormat;
};

} // namespace game::ui
