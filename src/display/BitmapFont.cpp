#include "display/BitmapFont.h"

#include "platform/Error.h"

#include <pugixml.hpp>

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

} // namespace

BitmapFont::BitmapFont(TexturePtr page, std::string_view description) : _page(std::move(page)) {
    pugi::xml_document document;
    const auto result = document.load_buffer(description.data(), description.size());
    const auto font = document.child("font");
    _name = font.attribute("name").value();
    _size = font.attribute("size").as_double();
    _lineHeight = font.attribute("lineHeight").as_double();
    _base = font.attribute("base").as_double();
    if (!result || _name.empty() || _size <= 0 || _lineHeight <= 0)
        throw platform::Error("The description of a bitmap font is broken: " + _name);

    const Rectangle whole{0, 0, _page->width(), _page->height()};
    for (const auto glyph : font.children("glyph")) {
        const auto number = [&](const char* name) { return glyph.attribute(name).as_double(); };
        const Rectangle area{number("x"), number("y"), number("width"), number("height")};
        if (!area.isEmpty() && area.intersection(whole) != area)
            throw platform::Error("A glyph lies outside its page: " + _name);
        _glyphs[glyph.attribute("code").as_uint()] = {area, number("offsetX"), number("offsetY"), number("advance")};
    }
    for (const auto kerning : font.children("kerning"))
        _kernings[pair(kerning.attribute("left").as_uint(), kerning.attribute("right").as_uint())] =
            kerning.attribute("amount").as_double();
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
