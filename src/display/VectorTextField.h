#pragma once

#include "display/DisplayObject.h"
#include "display/Texture.h"

#include <optional>
#include <string>
#include <vector>

namespace display {

struct VectorTextFormat {
    std::string font = "";
    double size = 12;
    uint32_t color = 0;
    bool isBold = false;
    std::string align = "left"; ///< Or "center", "right".
    double leading = 0;         ///< Added to the distance of lines.

    friend bool operator==(const VectorTextFormat&, const VectorTextFormat&) = default;
};

/// Text in a font of outlines: sharp at any size, in several colours. It is drawn into a texture whenever it changes,
/// which suits the few texts of the overlay; those of the game use `TextField`.
class VectorTextField : public DisplayObject {
public:
    const std::string& text() const { return _text; }
    void setText(const std::string& text);
    void appendText(const std::string& text);
    int length() const { return int(_characters.size()); }

    /// For all of the text, and for what is set later.
    const VectorTextFormat& format() const { return _formats.front(); }
    void setFormat(VectorTextFormat format);
    /// For the characters from `begin` up to `end`. Alignment and leading are those of the whole text.
    void setFormat(VectorTextFormat format, int begin, int end);
    void setColor(uint32_t rgb);

    /// Without it, line feeds count as blanks.
    bool multiline() const { return _isMultiline; }
    void setMultiline(bool isMultiline) { update(_isMultiline, isMultiline); }
    bool wordWrap() const { return _isWrapped; }
    void setWordWrap(bool isWrapped) { update(_isWrapped, isWrapped); }

    /// The box, times the scale. Setting it leaves the scale alone.
    double width() const override;
    void setWidth(double width) override;
    double height() const override;
    void setHeight(double height) override;
    /// The box follows the text: down, and without word wrap also across, away from its "left" or "right" edge or from
    /// its "center". "none" is a fixed box.
    void setAutoSize(const std::string& fixedEdge);
    double textWidth() const;
    double textHeight() const;

    // Lines count from 1; the box shows whole ones only.
    int lineCount() const;
    int firstLine() const;
    void setFirstLine(int line);
    /// The first line shown when the last one is.
    int lastFirstLine() const;

    /// Of the box; nothing = none.
    void setBackground(std::optional<uint32_t> rgb) { updatePicture(_background, rgb); }
    void setBorder(std::optional<uint32_t> rgb) { updatePicture(_border, rgb); }
    struct Shadow {
        double alpha = 0.8;
        double blur = 8;
        friend bool operator==(const Shadow&, const Shadow&) = default;
    };
    /// A black glow behind the letters.
    void setShadow(std::optional<Shadow> shadow) { updatePicture(_shadow, shadow); }

    /// The text as it stands in its box, as a picture of the box's size.
    platform::Bitmap drawText() const;

    Rectangle bounds(const DisplayObject* target) const override;
    void render(Painter& painter) override;

protected:
    VectorTextField(double width = 100, double height = 100) : _width(width), _height(height) {}

    struct Line {
        size_t begin; ///< In characters; it ends where the next one begins.
        size_t end;   ///< Without the blanks that a break swallows.
        double x;
        double top;
        double width;
        double height;
        double ascent;
    };
    const std::vector<Line>& lines() const;
    const std::u32string& characters() const { return _characters; }
    /// Takes the place of some characters; what comes in looks like the default.
    void replace(size_t begin, size_t end, std::u32string_view inserted);
    const Line& lineOf(size_t character) const;
    /// From the line's left edge to the character.
    double placeInLine(const Line& line, size_t character) const;
    double scrollX() const { return _scrollX; }
    void setScrollX(double scrollX) { updatePicture(_scrollX, scrollX); }
    double scrollY() const;
    /// Between the background and the letters.
    virtual void renderBehindText(Painter&) {}
    static void fillRectangle(Painter& painter, const Rectangle& area, uint32_t rgb, double alpha = 1);

    template <class T>
    void update(T& field, const T& value) {
        if (field == value)
            return;
        field = value;
        invalidate();
    }

private:
    template <class T>
    void updatePicture(T& field, const T& value) {
        if (field == value)
            return;
        field = value;
        _picture = nullptr;
        changed();
    }
    void invalidate();
    void layOut() const;
    void fitBox();
    uint8_t styleOf(const VectorTextFormat& format);
    void renderText(Painter& painter);
    void drawInto(platform::Bitmap& bitmap, double scale, Point offset) const;
    void addShadow(platform::Bitmap& bitmap, int radius) const;

    std::string _text;
    std::u32string _characters;
    std::vector<VectorTextFormat> _formats = std::vector<VectorTextFormat>(1); // The first is the default.
    std::vector<uint8_t> _styles;                                              // For each character, which of them.
    bool _isMultiline = false;
    bool _isWrapped = false;
    double _width;
    double _height;
    std::string _fixedEdge = "none";
    int _firstLine = 1;
    double _scrollX = 0;
    std::optional<uint32_t> _background;
    std::optional<uint32_t> _border;
    std::optional<Shadow> _shadow;

    // Found when somebody asks.
    mutable bool _isLaidOut = false;
    mutable std::vector<double> _advances;
    mutable std::vector<Line> _lines;

    TexturePtr _picture;
    double _pictureScale = 0;
};

} // namespace display
