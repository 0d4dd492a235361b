#pragma once

#include "display/Container.h"

#include <string>

namespace display {

class BitmapFont;

/// Which way the box of a text grows with it.
enum class TextAutoSize {
    NONE,       ///< The box stays; lines break at its width.
    HORIZONTAL, ///< To the longest line; nothing breaks but at line ends of the text.
    VERTICAL,   ///< Lines break at the width, the box grows down.
    BOTH,       ///< To the text, which breaks only at its own line ends.
};

/// Text in a bitmap font. It is laid out, and can be measured, in the very call that changes it, also before the font's
/// page has arrived.
class TextField : public DisplayObject {
public:
    const std::string& text() const { return _text; }
    virtual void setText(const std::string& text);

    const std::string& fontName() const { return _fontName; }
    void setFontName(const std::string& name);
    double fontSize() const { return _fontSize; }
    void setFontSize(double size);
    uint32_t color() const { return _color; }
    void setColor(uint32_t rgb);
    bool bold() const { return _isBold; }
    void setBold(bool isBold);
    /// Added to the distance of lines.
    double leading() const { return _leading; }
    void setLeading(double pixels);
    /// "left", "center" or "right"; and "top", "center" or "bottom".
    const std::string& horizontalAlign() const { return _horizontalAlign; }
    void setHorizontalAlign(const std::string& align);
    const std::string& verticalAlign() const { return _verticalAlign; }
    void setVerticalAlign(const std::string& align);
    TextAutoSize autoSize() const { return _autoSize; }
    void setAutoSize(TextAutoSize autoSize);

    /// The box, times the scale.
    double width() const override;
    void setWidth(double width) override;
    double height() const override;
    void setHeight(double height) override;

    /// The laid-out lines, in our own coordinates.
    const Rectangle& textBounds() const;

    Rectangle bounds(const DisplayObject* target) const override;
    void render(Painter& painter) override;

protected:
    TextField(double width, double height, const std::string& text = {});
    void destroy() override;

private:
    std::string _text;
    std::string _fontName;
    double _fontSize = 16;
    uint32_t _color = 0;
    bool _isBold = false;
    double _leading = 0;
    std::string _horizontalAlign = "left";
    std::string _verticalAlign = "top";
    TextAutoSize _autoSize = TextAutoSize::NONE;
    double _boxWidth;
    double _boxHeight;
};

} // namespace display
