/*
 * Reads a list of named rectangles and makes a texture of each, all sharing the storage of the
 * atlas. The constructor tells XML from JSON by the first significant character. Both readers pass
 * `readRegion` a function that looks up a number by name, so the rules for missing values and
 * frames are written once. `addRegion` files the result in a sorted map, on whose order the search
 * by prefix in `names` depends.
 */
#include "display/TextureAtlas.h"

#include "platform/Error.h"

#include <nlohmann/json.hpp>
#include <pugixml.hpp>

#include <cmath>
#include <cstdlib>

namespace display {

namespace {

// `read` gives a member by its name; what is missing or endless is 0.
template <class Read>
Texture::Region readRegion(const Read& read, bool isRotated) {
    // Text such as "inf" or "nan" can be read as a number, and one of those would spoil every size
    // and position computed from it.
    const auto number = [&](const char* name) {
        const double value = read(name);
        return std::isfinite(value) ? value : 0;
    };
    Texture::Region region;
    region.area = {number("x"), number("y"), number("width"), number("height")};
    region.isRotated = isRotated;
    const Rectangle frame{number("frameX"), number("frameY"), number("frameWidth"), number("frameHeight")};
    // `Texture::content` shifts by the frame's x and y without asking whether the frame is empty,
    // so one without a size must not get in.
    if (!frame.isEmpty())
        region.frame = frame;
    return region;
}

bool isTrue(const nlohmann::json& value) {
    if (value.is_string())
        return !value.get_ref<const std::string&>().empty();
    return value.is_number() ? value.get<double>() != 0 : value.is_boolean() && value.get<bool>();
}

} // namespace

TextureAtlas::TextureAtlas(TexturePtr texture, std::string_view description) : _texture(std::move(texture)) {
    // Also skips the bytes of a UTF-8 byte order mark. An empty or blank description leaves an
    // atlas without regions and is no error.
    const size_t start = description.find_first_not_of(" \t\r\n\xEF\xBB\xBF");
    if (start == std::string_view::npos)
        return;
    if (description[start] == '<')
        readXml(description);
    else
        readJson(description.substr(start));
}

void TextureAtlas::readXml(std::string_view description) {
    pugi::xml_document document;
    const auto result = document.load_buffer(description.data(), description.size());
    if (!result)
        throw platform::Error(std::string("The description of an atlas is broken: ") + result.description());
    // The name of the root element is not checked; children with other names are passed over.
    for (const auto element : document.first_child().children("SubTexture"))
        addRegion(element.attribute("name").value(),
            readRegion([&](const char* name) { return element.attribute(name).as_double(); },
                element.attribute("rotated").as_bool()));
}

void TextureAtlas::readJson(std::string_view description) {
    // Told not to throw, the parser returns a discarded value for broken text. That is no object,
    // so it ends in the same error as a list that is missing.
    const auto document = nlohmann::json::parse(description, nullptr, false);
    const auto list = document.is_object() ? document.find("SubTexture") : document.end();
    if (!document.is_object() || list == document.end() || !list->is_array())
        throw platform::Error("The description of an atlas is broken: no \"SubTexture\"");
    for (const auto& element : *list) {
        if (!element.is_object())
            continue;
        const auto number = [&](const char* name) {
            const auto member = element.find(name);
            if (member == element.end())
                return 0.0;
            // Numbers may be written as strings: "2" gives 2. Other kinds, such as null or true,
            // give 0.
            return member->is_string()   ? std::strtod(member->get_ref<const std::string&>().c_str(), nullptr)
                   : member->is_number() ? member->get<double>()
                                         : 0.0;
        };
        const auto name = element.find("name");
        const auto rotated = element.find("rotated");
        // An entry without a name in text form is skipped; one without `rotated` stands upright.
        if (name != element.end() && name->is_string())
            addRegion(name->get<std::string>(), readRegion(number, rotated != element.end() && isTrue(*rotated)));
    }
}

void TextureAtlas::addRegion(const std::string& name, const Texture::Region& region) {
    // Only the pointer is replaced: whoever holds the earlier region keeps it unchanged.
    _regions[name] = std::make_shared<Texture>(_texture, region);
}

TexturePtr TextureAtlas::region(std::string_view name) const {
    auto known = _regions.find(name);
    // The exact name wins: with both "coin" and "coin.png" in the list, "coin" finds the first.
    if (known == _regions.end())
        known = _regions.find(std::string(name) + ".png");
    return known == _regions.end() ? nullptr : known->second;
}

std::vector<std::string> TextureAtlas::names(std::string_view prefix) const {
    std::vector<std::string> found;
    // Names with the same prefix stand in a row, so the loop can stop at the first that differs.
    // The order is by character, not by number: "coin10" comes before "coin2".
    for (auto region = _regions.lower_bound(prefix); region != _regions.end() && region->first.starts_with(prefix);
         ++region)
        found.push_back(region->first);
    return found;
}

} // namespace display
