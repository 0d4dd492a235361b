/*
 * Turns a font file into one page of ready-drawn glyphs and an XML text that says where they lie.
 * Font::draw looks up the style, opens a Face and has drawGlyph paint and trim each character the
 * face has. arrange then writes page positions into the same Glyph records, so it must run before
 * the page and the XML are made from them. Face measures text with HarfBuzz and takes outlines
 * from FreeType through cairo; both work on the same file, and their font units become pixels in
 * scaled().
 */
#include "sandbox/content/Font.h"

#include "sandbox/content/paint/Mask.h"
#include "sandbox/content/paint/Material.h"

#include <cairo-ft.h>
#include <cairo.h>
#include <ft2build.h>
#include <hb.h>

#include <cmath>
#include <map>
#include <memory>
#include <optional>
#include <sstream>
#include <stdexcept>

#include FT_FREETYPE_H

namespace sandbox::content {

namespace {

constexpr int GAP = 2;    // Of transparent pixels around a glyph, since pages are scaled smoothly.
constexpr int LARGER = 3; // Drawn so many times larger, then shrunk: finer edges than the drawing library has.

/// All measures are parts of the type's size.
struct Style {
    std::optional<Ramp>
        fill{}; ///< From the top of the capitals to below the base line; nothing: white, to be coloured.
    uint32_t outline = 0;
    // At zero, drawGlyph leaves out the shadow as well as the outline, since the shadow is a moved
    // copy of the outline.
    float outlineWidth = 0;
    float shadowDown = 0;
};

// The reference points into a static map and stays valid for the whole run. An unknown name
// throws.
const Style& styleNamed(const std::string& name) {
    static const std::map<std::string, Style> ALL{
        {"white", {}},
        {"gradient", {Ramp{0xFFFFFF, 0xFFFBEA, 0xFFE9B8, 0xF4C98A}, 0x2A1030, 0.055f, 0.05f}},
        {"gold", {Ramp{0xFFFCE0, 0xFFE680, 0xF7B733, 0xD9831C, 0xFFCB57}, 0x3F1609, 0.06f, 0.055f}},
        {"small", {Ramp{0xFFFFFF, 0xFFF6D8, 0xFFDFA0}, 0x1E0B22, 0.09f, 0.05f}},
    };
    const auto found = ALL.find(name);
    if (found == ALL.end())
        throw std::runtime_error("there is no style of type '" + name + "'");
    return found->second;
}

/// The languages of the game, their punctuation and the signs of prices and amounts.
std::u32string characters() {
    std::u32string all;
    for (char32_t c = U' '; c <= U'~'; ++c)
        all += c;
    // Ё and ё lie outside this range of code points, so they are listed by hand below. Nothing
    // removes duplicates later: a character listed twice would be drawn and described twice.
    for (char32_t c = U'А'; c <= U'я'; ++c)
        all += c;
    return all +
           U"Ёё\u00A0«»„“”‘’‚–—…№€₽£¥©®™°±×÷•·§²³½¼¾←→↑↓ІіЇї"
           U"Є"
           U"є"
           U"Ґ"
           U"ґ"
           U"Ў"
           U"ў";
}

class Face {
public:
    Face(const std::string& file, double size) : _size(size) {
        if (FT_Init_FreeType(&_library) || FT_New_Face(_library, file.c_str(), 0, &_face))
            throw std::runtime_error("the font can't be read: " + file);
        hb_blob_t* bytes = hb_blob_create_from_file(file.c_str());
        hb_face_t* face = hb_face_create(bytes, 0);
        _shaper = hb_font_create(face); // Measures in the units of the face, free of any rounding.
        // The font holds its own reference to the face, and the face to the bytes, so these calls
        // give up just the constructor's share.
        hb_face_destroy(face);
        hb_blob_destroy(bytes);
        _buffer = hb_buffer_create();
        // Unhinted outlines keep their true shape, which suits drawing them enlarged. This object
        // borrows _face and doesn't own it.
        _outlines = cairo_ft_font_face_create_for_ft_face(_face, FT_LOAD_NO_HINTING);
    }
    ~Face() {
        // The borrower goes before what it borrows: the cairo face before _face, and _face before
        // the library that made it.
        cairo_font_face_destroy(_outlines);
        hb_buffer_destroy(_buffer);
        hb_font_destroy(_shaper);
        FT_Done_Face(_face);
        FT_Done_FreeType(_library);
    }
    // A copy would release the same handles a second time.
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    // From font units to pixels: with 2048 units to the em and a size of 32, 1024 units make 16
    // pixels.
    double scaled(double units) const { return units * _size / _face->units_per_EM; }
    double ascent() const { return scaled(_face->ascender); }
    double lineHeight() const { return scaled(_face->height); }
    // FreeType answers 0 for a character the font lacks.
    bool has(char32_t c) const { return FT_Get_Char_Index(_face, c) != 0; }

    // Shapes the text and adds up the advances, so kerning between neighbours is included. The
    // method is const yet refills the shared _buffer, so calls on one Face must not overlap.
    double advance(const std::u32string& text) const {
        hb_buffer_clear_contents(_buffer);
        hb_buffer_add_utf32(_buffer, reinterpret_cast<const uint32_t*>(text.data()), int(text.size()), 0, -1);
        // Shaping needs a direction and a script, and clearing the buffer has dropped the earlier
        // ones.
        hb_buffer_guess_segment_properties(_buffer);
        // The page has one picture per character. A ligature would make a pair measure as a single
        // glyph, and the difference would pass for kerning.
        const hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
        hb_shape(_shaper, _buffer, &noLigatures, 1);
        unsigned count = 0;
        const auto* positions = hb_buffer_get_glyph_positions(_buffer, &count);
        double sum = 0;
        for (unsigned i = 0; i < count; ++i)
            sum += positions[i].x_advance;
        return scaled(sum);
    }

    /// The glyph with its pen at (x, y), everything `factor` times larger.
    void draw(cairo_t* cairo, char32_t c, double x, double y, double factor) const {
        cairo_set_font_face(cairo, _outlines);
        cairo_set_font_size(cairo, _size * factor);
        // Here y is the base line, not the top of the glyph.
        cairo_glyph_t glyph{FT_Get_Char_Index(_face, c), x, y};
        cairo_glyph_path(cairo, &glyph, 1);
        cairo_fill(cairo);
    }

private:
    double _size;
    FT_Library _library = nullptr;
    FT_Face _face = nullptr;
    hb_font_t* _shaper = nullptr;
    hb_buffer_t* _buffer = nullptr;
    cairo_font_face_t* _outlines = nullptr;
};

// One character on its way to the page: drawGlyph sets the picture and its offsets, arrange sets x
// and y.
struct Glyph {
    char32_t code;
    Picture picture;
    int left = 0; ///< Of the picture, from the pen.
    int top = 0;  ///< Of the picture, from the line's top.
    int x = 0;
    int y = 0;
};

// Paints shadow, outline and fill on an enlarged canvas, shrinks it and trims the empty border.
Glyph drawGlyph(const Face& face, char32_t code, int size, const Style& style) {
    // Margin for the outline, the shadow and strokes that reach beyond the advance. At size 40 it
    // is 14 pixels on each side, while gold needs 2.4 for its outline and 2.2 for its shadow.
    const int room = int(std::ceil(size * 0.35));
    const int width = int(std::ceil(face.advance({code}))) + 2 * room;
    const int height = int(std::ceil(face.lineHeight())) + 2 * room;
    const double base = face.ascent() + room;
    const Mask shape = Mask::drawn(width * LARGER, height * LARGER,
        [&](cairo_t* cairo) { face.draw(cairo, code, room * LARGER, base * LARGER, LARGER); });

    Picture large(shape.width(), shape.height());
    if (style.outlineWidth > 0) {
        const float em = float(size * LARGER);
        // Never thinner than 0.8 of a final pixel: at size 10 the gradient style asks for 0.055 *
        // 30 = 1.65 enlarged pixels and gets 2.4.
        const Mask outline = shape.grown(std::max(style.outlineWidth * em, 0.8f * LARGER));
        large.draw(filled(outline.moved(0, int(std::lround(style.shadowDown * em))), rgb(style.outline, 0.55f)));
        large.draw(filled(outline, rgb(style.outline)));
    }
    if (style.fill) {
        // At size 40 the ramp runs from 28 pixels above the base line to 2.4 below it. Rows beyond
        // these ask the ramp for values under 0 or over 1.
        const float top = float((base - size * 0.70) * LARGER);
        const float bottom = float((base + size * 0.06) * LARGER);
        Picture face3(shape.width(), shape.height());
        for (int y = 0; y < shape.height(); ++y) {
            const Colour colour = style.fill->at((float(y) - top) / (bottom - top));
            for (int x = 0; x < shape.width(); ++x)
                face3.at(x, y) = colour * shape.at(x, y);
        }
        large.draw(face3);
    } else {
        large.draw(filled(shape, rgb(0xFFFFFF)));
    }
    const Picture whole = large.resized(width, height);

    // The box starts inside out, so the first visible pixel sets all four sides. Right and bottom
    // are exclusive.
    int left = width, top = height, right = 0, bottom = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (whole.at(x, y).a > 1.0f / 255) {
                left = std::min(left, x);
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = std::max(bottom, y + 1);
            }
    // No pixel was visible, as with a space. The glyph is kept with an empty picture, because its
    // advance is still needed in the XML.
    if (left >= right)
        return {code, {}};
    // The pen stood at x = room and the line's top at y = room, so subtracting room gives offsets
    // from them. With room 14, a box that begins at 12 gets -2.
    return {code, whole.part(left, top, right - left, bottom - top), left - room, top - room};
}

/// Rows from left to right. The page's height follows.
int arrange(std::vector<Glyph>& glyphs, int width) {
    // Overwrites the positions in the glyphs, so it can be run again with another width; the last
    // call counts.
    int x = GAP;
    int y = GAP;
    int rowHeight = 0;
    for (Glyph& glyph : glyphs) {
        // At width 128, glyphs 30 wide start at 2, 34 and 66; a fourth at 98 would need 130 and
        // opens a new row.
        if (x + glyph.picture.width() + GAP > width) {
            x = GAP;
            y += rowHeight + GAP;
            rowHeight = 0;
        }
        glyph.x = x;
        glyph.y = y;
        x += glyph.picture.width() + GAP;
        rowHeight = std::max(rowHeight, glyph.picture.height());
    }
    return y + rowHeight + GAP;
}

} // namespace

Font Font::draw(const std::string& file, const std::string& name, int size, const std::string& styleName) {
    const Style& style = styleNamed(styleName);
    const Face face(file, size);
    std::vector<Glyph> glyphs;
    for (const char32_t code : characters())
        if (face.has(code))
            glyphs.push_back(drawGlyph(face, code, size, style));

    // Tallest first, so neighbours in a row have similar heights and little space is lost. Equal
    // heights keep the order of characters().
    std::ranges::stable_sort(glyphs, std::greater(), [](const Glyph& glyph) { return glyph.picture.height(); });
    int width = 128;
    // Doubles the width until the page is no higher than wide. The height itself isn't rounded to
    // a power of two.
    while (arrange(glyphs, width) > width)
        width *= 2;
    Font font{Picture(width, arrange(glyphs, width)), ""};

    std::ostringstream xml;
    xml << "<font name=\"" << name << "\" size=\"" << size << "\" lineHeight=\"" << face.lineHeight() << "\" base=\""
        << face.ascent() << "\">\n";
    for (const Glyph& glyph : glyphs) {
        font.page.draw(glyph.picture, glyph.x, glyph.y);
        xml << "<glyph code=\"" << uint32_t(glyph.code) << "\" x=\"" << glyph.x << "\" y=\"" << glyph.y << "\" width=\""
            << glyph.picture.width() << "\" height=\"" << glyph.picture.height() << "\" offsetX=\"" << glyph.left
            << "\" offsetY=\"" << glyph.top << "\" advance=\"" << face.advance({glyph.code}) << "\"/>\n";
    }
    // Order matters in a pair, so both orders are measured: 200 glyphs make 40,000 pairs.
    for (const Glyph& left : glyphs)
        for (const Glyph& right : glyphs) {
            // What the pair measures beyond its two parts: 37 against 20 + 19 gives -2, so the
            // right glyph moves closer.
            const double amount =
                face.advance({left.code, right.code}) - face.advance({left.code}) - face.advance({right.code});
            // Smaller corrections are dropped to keep the XML short: at size 40, those up to 0.6
            // of a pixel.
            if (std::abs(amount) > 0.015 * size)
                xml << "<kerning left=\"" << uint32_t(left.code) << "\" right=\"" << uint32_t(right.code)
                    << "\" amount=\"" << amount << "\"/>\n";
        }
    xml << "</font>\n";
    font.description = xml.str();
    return font;
}

} // namespace sandbox::content
