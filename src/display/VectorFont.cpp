#include "display/VectorFont.h"

#include "platform/Error.h"

#include <ft2build.h>

#include <cmath>
#include <fstream>
#include <iterator>
#include <map>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H

namespace display {

namespace {

constexpr int PEN_PLACES = 4; // Between two pixels.
constexpr size_t MOST_CACHED_BYTES = 4 << 20;
constexpr double FIXED = 64; // FreeType counts in 64ths.

FT_Library library() {
    static FT_Library instance = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0)
            throw platform::Error("The type library does not start");
        return made;
    }();
    return instance;
}

auto& registeredFonts() {
    static auto* instance = new std::map<std::string, std::unique_ptr<VectorFont>, std::less<>>;
    return *instance;
}

// One face that every device of the kind has.
VectorFont* systemFont() {
    static auto* instance = []() -> VectorFont* {
        for (const char* path :
            {"/system/fonts/Roboto-Regular.ttf", "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"}) {
            std::ifstream file(path, std::ios::binary);
            if (file)
                return new VectorFont(std::string(std::istreambuf_iterator<char>(file), {}));
        }
        return nullptr;
    }();
    return instance;
}

} // namespace

void VectorFont::registerFont(const std::string& name, std::string file) {
    registeredFonts()[name] = std::make_unique<VectorFont>(std::move(file));
}

VectorFont* VectorFont::find(std::string_view name) {
    const auto known = registeredFonts().find(name);
    return known == registeredFonts().end() ? systemFont() : known->second.get();
}

VectorFont::VectorFont(std::string file) : _file(std::move(file)) {
    const auto* bytes = reinterpret_cast<const FT_Byte*>(_file.data());
    if (FT_New_Memory_Face(library(), bytes, FT_Long(_file.size()), 0, &_face) != 0 || !FT_IS_SCALABLE(_face)) {
        if (_face)
            FT_Done_Face(_face);
        throw platform::Error("Not a font of outlines");
    }
    const double unit = _face->units_per_EM;
    _ascent = _face->ascender / unit;
    _lineHeight = _face->height / unit;
}

VectorFont::~VectorFont() {
    FT_Done_Face(_face);
}

unsigned VectorFont::index(char32_t character) const {
    return FT_Get_Char_Index(_face, character);
}

double VectorFont::advance(char32_t character) const {
    const unsigned glyph = index(character);
    if (glyph == 0 && systemFont() && systemFont() != this)
        return systemFont()->advance(character);
    FT_Fixed advance = 0;
    FT_Get_Advance(_face, glyph, FT_LOAD_NO_SCALE, &advance);
    return double(advance) / _face->units_per_EM;
}

double VectorFont::kerning(char32_t left, char32_t right) const {
    FT_Vector distance{};
    if (!FT_HAS_KERNING(_face) || FT_Get_Kerning(_face, index(left), index(right), FT_KERNING_UNSCALED, &distance) != 0)
        return 0;
    return double(distance.x) / _face->units_per_EM;
}

const VectorFont::Glyph& VectorFont::glyph(char32_t character, double size, double fraction, bool isBold) {
    if (index(character) == 0 && systemFont() && systemFont() != this)
        return systemFont()->glyph(character, size, fraction, isBold);

    const int place = std::min(int(fraction * PEN_PLACES), PEN_PLACES - 1);
    const auto sizeInFixed = uint64_t(std::lround(size * FIXED));
    const uint64_t key = uint64_t(character) << 32 | sizeInFixed << 4 | uint64_t(place) << 1 | uint64_t(isBold);
    const auto known = _glyphs.find(key);
    if (known != _glyphs.end())
        return known->second;
    if (_cachedBytes > MOST_CACHED_BYTES) {
        _glyphs.clear();
        _cachedBytes = 0;
    }

    Glyph& made = _glyphs[key];
    FT_Set_Char_Size(_face, 0, FT_F26Dot6(sizeInFixed), 72, 72);
    if (FT_Load_Char(_face, character, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0)
        return made;
    auto* slot = _face->glyph;
    if (isBold)
        FT_Outline_Embolden(&slot->outline, FT_Pos(size * FIXED / 24));
    FT_Outline_Translate(&slot->outline, FT_Pos(place * FIXED / PEN_PLACES), 0);
    if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0)
        return made;

    const auto& picture = slot->bitmap;
    made = {slot->bitmap_left, slot->bitmap_top, int(picture.width), int(picture.rows), {}};
    for (unsigned row = 0; row < picture.rows; ++row) {
        const auto* first = picture.buffer + ptrdiff_t(row) * picture.pitch;
        made.coverage.insert(made.coverage.end(), first, first + picture.width);
    }
    _cachedBytes += sizeof(Glyph) + made.coverage.size();
    return made;
}

} // namespace display
