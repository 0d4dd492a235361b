#include "toolkit/text/BitmapFonts.h"

#include "corelib/Logger.h"
#include "display/BitmapFont.h"

#include <map>

namespace toolkit {

namespace {

using FontsBySize = std::map<double, std::string>;

std::map<std::string, FontsBySize, std::less<>>& families() {
    static std::map<std::string, FontsBySize, std::less<>> instance;
    return instance;
}

} // namespace

void BitmapFonts::registerFont(std::string_view family, const display::TexturePtr& page, std::string_view description) {
    const auto font = std::make_shared<display::BitmapFont>(page, description);
    families()[std::string(family)][font->size()] = display::BitmapFont::registerFont(font);
}

std::string BitmapFonts::getFontName(std::string_view family, int size) {
    const auto known = families().find(family);
    if (known == families().end()) {
        const auto single = display::BitmapFont::find(family);
        if (single && single->name() == family)
            return single->name();
        corelib::Logger::logWarning(
            corelib::LogSource::ofClass<BitmapFonts>(), "No data for bitmap font family: " + std::string(family));
        return std::string(family);
    }
    const auto fitting = known->second.lower_bound(size);
    return fitting == known->second.end() ? known->second.rbegin()->second : fitting->second;
}

} // namespace toolkit
