/*
 * Reads where pictures lie on a page, from a line-based text or from JSON, into regions looked up
 * by name. Both readers bring their input to one form: width and height are those of the unturned
 * picture, quarterTurns tells how it lies on the page, and the cuts are measured from the left and
 * top of the full picture. onPage relies on this form to turn a point of the stored part into a
 * point of the page.
 */
#include "skeleton/Atlas.h"

#include "platform/formats/NumberText.h"
#include "skeleton/JsonFields.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace skeleton {

namespace {

// The carriage return counts as blank, so lines that end in CR LF read the same as others.
std::string_view trimmed(std::string_view text) {
    const size_t start = text.find_first_not_of(" \t\r");
    return start == std::string_view::npos ? std::string_view()
                                           : text.substr(start, text.find_last_not_of(" \t\r") - start + 1);
}

/// A line "name: value, value".
struct Property {
    // Names that the reader does nothing with are listed too, or their lines would be taken for
    // the start of a new picture.
    static constexpr std::array NAMES{"size", "format", "filter", "repeat", "scale", "pma", "xy", "bounds", "orig",
        "offsets", "offset", "rotate", "index", "split", "pad"};
    std::string_view name; ///< Empty when the line is something else: names may hold colons too.
    std::string_view value;

    explicit Property(std::string_view line) {
        const size_t colon = line.find(':');
        const auto word = trimmed(line.substr(0, colon));
        if (colon == std::string_view::npos || std::find(NAMES.begin(), NAMES.end(), word) == NAMES.end())
            return;
        name = word;
        value = trimmed(line.substr(colon + 1));
    }
    // Missing or unreadable numbers are 0: "10, 20" gives 10, 20, 0, 0. Anything after the fourth
    // is ignored.
    std::array<double, 4> numbers() const {
        std::array<double, 4> all{};
        std::string_view rest = value;
        for (auto& number : all) {
            const size_t comma = rest.find(',');
            const double found = platform::parseNumber(trimmed(rest.substr(0, comma)));
            number = std::isfinite(found) ? found : 0;
            if (comma == std::string_view::npos)
                break;
            rest.remove_prefix(comma + 1);
        }
        return all;
    }
};

} // namespace

// On an odd turn the picture covers height across and width down. With left 100, top 50, width 30
// and height 10, one quarter turn puts the corner 0, 0 at 100, 80 and the corner 30, 0 at 100, 50.
display::Point Atlas::Region::onPage(double x, double y) const {
    switch (quarterTurns) {
    case 1:
        return {left + y, top + width - x};
    case 2:
        return {left + width - x, top + height - y};
    case 3:
        return {left + height - y, top + x};
    default:
        return {left + x, top + y};
    }
}

Atlas Atlas::readText(std::string_view text) {
    Atlas atlas;
    Region* region = nullptr;
    Region laterOne; // Of a name that is known: the pictures of a sequence share theirs.
    double cutBottom = 0;
    bool isPageNext = true;
    // Runs when a picture's lines are over, because the cut at the top needs the full height, the
    // height and the cut at the bottom, whatever order they came in. Does nothing when no picture
    // is open.
    const auto finishRegion = [&] {
        if (!region)
            return;
        if (region->fullWidth <= 0 || region->fullHeight <= 0) {
            region->fullWidth = region->width;
            region->fullHeight = region->height;
            region->cutLeft = cutBottom = 0;
        }
        // The text measures the cut from the bottom: a full height of 100, a height of 60 and a
        // bottom cut of 10 leave 30 at the top. The cut is then cleared so that the next picture
        // does not inherit it.
        region->cutTop = region->fullHeight - region->height - cutBottom;
        cutBottom = 0;
        region = nullptr;
    };
    while (!text.empty()) {
        // A last line without a line break ends at the end of the text.
        const size_t end = std::min(text.find('\n'), text.size());
        const auto line = trimmed(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.empty()) {
            finishRegion();
            // A blank line closes the picture, and the next line with text is skipped as a page
            // name.
            isPageNext = true;
            continue;
        }
        if (std::exchange(isPageNext, false))
            continue; // The page's file name: there is only one.
        const Property property(line);
        const auto& name = property.name;
        const auto [a, b, c, d] = property.numbers();
        if (name.empty()) {
            finishRegion();
            const auto [place, isNew] = atlas._regions.try_emplace(std::string(line));
            // The first picture of a name wins. Lines of a later one go to a spare region, emptied
            // here, so they cannot overwrite the first.
            region = isNew ? &place->second : &(laterOne = {});
        } else if (!region) {
            // Must come before the branches below: until a picture is open, "size" and the like
            // belong to the page and are passed over.
            if (name == "pma")
                atlas._isPremultiplied = property.value == "true";
        } else if (name == "xy" || name == "bounds") {
            region->left = a;
            region->top = b;
            if (name == "bounds") {
                region->width = c;
                region->height = d;
            }
        } else if (name == "size") {
            region->width = a;
            region->height = b;
        } else if (name == "orig") {
            region->fullWidth = a;
            region->fullHeight = b;
        } else if (name == "offset" || name == "offsets") {
            region->cutLeft = a;
            cutBottom = b;
            if (name == "offsets") {
                region->fullWidth = c;
                region->fullHeight = d;
            }
        } else if (name == "rotate") {
            // Angles other than 90, 180 and 270 count as unturned.
            region->quarterTurns = property.value == "true" ? 1 : a == 90 ? 1 : a == 180 ? 2 : a == 270 ? 3 : 0;
        }
    }
    finishRegion();
    return atlas;
}

Atlas Atlas::readJson(std::string_view json) {
    Atlas atlas;
    const auto description = parseJson(json);
    for (const auto& entry : group(description, "SubTexture")) {
        Region region;
        region.left = number(entry, "x");
        region.top = number(entry, "y");
        region.width = number(entry, "width");
        region.height = number(entry, "height");
        if (flag(entry, "rotated")) {
            region.quarterTurns = 3;
            // The file gives the size as it lies on the page, so 20 by 50 becomes 50 by 20. This
            // comes before the full size falls back on it.
            std::swap(region.width, region.height);
        }
        region.fullWidth = number(entry, "frameWidth");
        region.fullHeight = number(entry, "frameHeight");
        if (region.fullWidth > 0 && region.fullHeight > 0) {
            // The frame's corner is given relative to the stored part, so a frameX of -5 means
            // that 5 pixels were cut at the left.
            region.cutLeft = -number(entry, "frameX");
            region.cutTop = -number(entry, "frameY");
        } else {
            region.fullWidth = region.width;
            region.fullHeight = region.height;
        }
        // Unlike in the text format, the last entry of a name wins.
        atlas._regions[text(entry, "name")] = region;
    }
    return atlas;
}

const Atlas::Region* Atlas::find(std::string_view name) const {
    auto found = _regions.find(name);
    if (found == _regions.end())
        found = _regions.find(std::string(name) + ".png");
    return found == _regions.end() ? nullptr : &found->second;
}

} // namespace skeleton
