#include "display/BitmapFont.h"

#include "platform/Error.h"

#include <pugixml.hpp>

#include <cmath>
#include <map>

namespace display {

namespace {

uint64_t pair(char32_t left, char32_t right) {
    return uint64_t(left) << 32 | right;
}

auto& registeredFonts() {
    static auto* instance = new std::map<std::string, std::shared_ptr<const BitmapFont>, std::less<>>;
    return *instance;
}

// "nan" and "1e999" are numbers for the XML library; sizes made with them would spread through every layout.
double number(pugi::xml_node node, const char* name) {
    const double value = node.attribute(name).as_double();
    if (!std::isfinite(value))
        throw platform::Error("The description of a bitmap font has a number without end: " + std::string(name));
    return value;
}

} // namespace

BitmapFont::BitmapFont(TexturePtr page, std::string_view description) : _page(std::move(page)) {
    pugi::xml_document document;
    const auto result = document.load_buffer(description.data(), description.size());
    const auto font = document.child("font");
    _name = font.attribute("name").value();
    _size = number(font, "size");
    _lineHeight = number(font, "lineHeight");
    _base = number(font, "base");
    if (!result || _name.empty() || _size <= 0 || _lineHeight <= 0)
        throw platform::Error("The description of a bitmap font is broken: " + _name);

    const Rectangle whole{0, 0, _page->width(), _page->height()};
    for (const auto glyph : font.children("glyph")) {
        const Rectangle area{number(glyph, "x"), number(glyph, "y"), number(glyph, "width"), number(glyph, "height")};
        if (!area.isEmpty() && area.intersection(whole) != area)
            throw platform::Error("A glyph lies outside its page: " + _name);
        _glyphs[glyph.attribute("code").as_uint()] = {
            area, number(glyph, "offsetX"), number(glyph, "offsetY"), number(glyph, "advance")};
    }
    for (const auto kerning : font.children("kerning"))
        _kernings[pair(kerning.attribute("left").as_uint(), kerning.attribute("right").as_uint())] =
            number(kerning, "amount");
}

const std::string& BitmapFont::registerFont(std::shared_ptr<const BitmapFont> font) {
    const std::string& name = font->name();
    registeredFonts()[name] = std::move(font);
    return name;
}

std::shared_ptr<const BitmapFont> BitmapFont::find(std::string_view name) {
    const auto& fonts = registeredFonts();
    const auto known = fonts.find(name);
    if (known != fonts.end())
        return known->second;
    return fonts.empty() ? nullptr : fonts.begin()->second;
}

const BitmapFont::Glyph* BitmapFont::glyph(char32_t code) const {
    const auto known = _glyphs.find(code);
    if (known != _glyphs.end())
        return &known->second;
    return code < U' ' || code == U'?' ? nullptr : glyph(U'?');
}

double BitmapFont::kerning(char32_t left, char32_t right) const {
    const auto known = _kernings.find(pair(left, right));
    return known == _kernings.end() ? 0 : known->second;
}

} // namespace display
