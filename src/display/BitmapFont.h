#pragma once

#include "display/Texture.h"

#include <string>
#include <string_view>
#include <unordered_map>

namespace display {

/// Glyphs drawn ahead of time on one page. The page is a PNG; which glyph lies where is told by an XML text:
///
///     <font name="gotham_30" size="30" lineHeight="36" base="28">
///         <glyph code="65" x="1" y="1" width="22" height="23" offsetX="0" offsetY="5" advance="21.5"/>
///         <kerning left="65" right="86" amount="-1.5"/>
///     </font>
///
/// All numbers are pixels of the page and may have a fraction, except codes (Unicode) and page rectangles.
/// - `size`: of the type; a text of another size is scaled by it. `lineHeight`: from one line to the next.
///   `base`: from a line's top to its base line.
/// - `x`, `y`, `width`, `height`: the rectangle on the page; nothing for a blank. Leave at least one transparent pixel
///   between rectangles, since pages are scaled smoothly. Shadows and outlines belong to the rectangle.
/// - `offsetX`, `offsetY`: from the pen's place at the line's top to the rectangle's top left corner.
/// - `advance`: how far the pen moves on. `kerning` adds to it between two neighbours.
/// - Glyphs of a font that takes colours are white on transparent, with straight alpha.
class BitmapFont {
public:
    struct Glyph {
        Rectangle area; ///< On the page; empty for a blank.
        double offsetX = 0;
        double offsetY = 0;
        double advance = 0;
    };

    /// Throws when the description is broken. The page may still wait for its pixels.
    BitmapFont(TexturePtr page, std::string_view description);

    /// Text fields know fonts by name; a later one replaces an earlier one. Gives the name.
    static const std::string& registerFont(std::shared_ptr<const BitmapFont> font);
    static const std::string& registerFont(const TexturePtr& page, std::string_view description) {
        return registerFont(std::make_shared<BitmapFont>(page, description));
    }
    /// One that stands in when there is none of this name; null while there is none at all.
    static std::shared_ptr<const BitmapFont> find(std::string_view name);

    const TexturePtr& page() const { return _page; }
    const std::string& name() const { return _name; }
    double size() const { return _size; }
    double lineHeight() const { return _lineHeight; }
    double base() const { return _base; }
    /// A question mark for what the font lacks; null if it lacks that too.
    const Glyph* glyph(char32_t code) const;
    double kerning(char32_t left, char32_t right) const;

private:
    TexturePtr _page;
    std::string _name;
    double _size;
    double _lineHeight;
    double _base;
    std::unordered_map<char32_t, Glyph> _glyphs;
    std::unordered_map<uint64_t, double> _kernings;
};

} // namespace display
