#pragma once

#include "display/DisplayObject.h"
#include "display/Painter.h"

#include <string>
#include <string_view>
#include <vector>

namespace display {

class BitmapFont;

/// Which way the box of a text grows with it. Lines always break where the text says so.
enum class TextAutoSize {
    NONE,       ///< The box stays; lines break at its width too.
    HORIZONTAL, ///< As wide as the longest line.
    VERTICAL,   ///< Lines break at the width too, and the box grows down.
    BOTH,       ///< As large as the text.
};

/// Text in a bitmap font. It can be measured in the very call that changes it, also before the font's page has arrived.
class TextField : public DisplayObject {
public:
    const std::string& text() const { return _text; }
    virtual void setText(const std::string& text) { update(_text, text); }

    const std::string& fontName() const { return _fontName; }
    void setFontName(const std::string& name) { update(_fontName, name); }
    double fontSize() const { return _fontSize; }
    void setFontSize(double size) { update(_fontSize, size); }
    uint32_t color() const { return _color; }
    void setColor(uint32_t rgb) { update(_color, rgb); }
    bool bold() const { return _isBold; }
    void setBold(bool isBold) { update(_isBold, isBold); }
    /// Added to the distance of lines.
    double leading() const { return _leading; }
    void setLeading(double pixels) { update(_leading, pixels); }

    /// "left", "center" or "right".
    const std::string& horizontalAlign() const { return _horizontalAlign; }
    void setHorizontalAlign(const std::string& align) { update(_horizontalAlign, align); }
    /// "top", "center" or "bottom".
    const std::string& verticalAlign() const { return _verticalAlign; }
    void setVerticalAlign(const std::string& align) { update(_verticalAlign, align); }
    TextAutoSize autoSize() const { return _autoSize; }
    void setAutoSize(TextAutoSize autoSize) { update(_autoSize, autoSize); }

    /// The box, times the scale. Setting it sets the box and leaves the scale alone.
    double width() const override;
    void setWidth(double width) override { update(_boxWidth, width); }
    double height() const override;
    void setHeight(double height) override { update(_boxHeight, height); }

    /// Round all lines, in our own coordinates: as wide as the longest, as high as they are many.
    const Rectangle& textBounds() const;
    int lineCount() const;

    Rectangle bounds(const DisplayObject* target) const override;
    void render(Painter& painter) override;

protected:
    TextField(double width, double height, std::string text = {})
        : _text(std::move(text)), _boxWidth(width), _boxHeight(height) {}

private:
    template <class T>
    void update(T& field, const T& value) {
        if (field == value)
            return;
        field = value;
        _isLaidOut = false;
        changed();
    }
    void layOut() const;
    void addLine(std::u32string_view characters, const double* advances, Point pen, double scale) const;

    std::string _text;
    std::string _fontName;
    double _fontSize = 16;
    uint32_t _color = 0;
    bool _isBold = false;
    double _leading = 0;
    std::string _horizontalAlign = "left";
    std::string _verticalAlign = "center";
    TextAutoSize _autoSize = TextAutoSize::NONE;

    // What the layout finds; it waits until somebody asks.
    mutable double _boxWidth;
    mutable double _boxHeight;
    mutable bool _isLaidOut = false;
    mutable Rectangle _textBounds;
    mutable int _lineCount = 0;
    mutable std::shared_ptr<const BitmapFont> _font;
    mutable std::vector<Vertex> _vertices;
};

} // namespace display
