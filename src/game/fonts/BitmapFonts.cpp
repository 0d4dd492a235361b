#include "game/fonts/BitmapFonts.h"

#include "corelib/Logger.h"
#include "display/FrameClock.h"
#include "platform/Loop.h"
#include "toolkit/embeds/EmbedsController.h"
#include "toolkit/text/BitmapFonts.h"
#include "toolkit/textures/TexturesManager.h"

#include <array>

namespace game::fonts {

using corelib::Logger;
using toolkit::EmbedsController;

namespace {

struct BitmapFontData {
    std::string_view family;
    int size;
    std::string_view path;
};

constexpr std::array<BitmapFontData, 9> FONTS{{
    {BitmapFonts::GOTHAM_MEDIUM_WHITE, 30, "gotham_medium/gotham_medium_30_white"},
    {BitmapFonts::GOTHAM_MEDIUM_WHITE, 48, "gotham_medium/gotham_medium_48_white"},
    {BitmapFonts::GOTHAM_MEDIUM_WHITE, 66, "gotham_medium/gotham_medium_66_white"},
    {BitmapFonts::GOTHAM_MEDIUM_GRADIENT, 30, "gotham_medium/gotham_medium_30_gradient"},
    {BitmapFonts::GOTHAM_MEDIUM_GRADIENT, 60, "gotham_medium/gotham_medium_60_gradient"},
    {BitmapFonts::GOTHAM_MEDIUM_GOLD, 24, "gotham_medium/gotham_medium_gold_24_gradient"},
    {BitmapFonts::GOTHAM_MEDIUM_GOLD, 60, "gotham_medium/gotham_medium_gold_60_gradient"},
    {BitmapFonts::GOTHAM_BOLD_GRADIENT, 16, "gotham_bold/gotham_bold_16_gradient"},
    {BitmapFonts::MYRIAD_PRO_REGULAR, 85, "myriad_pro_regular/myriad_pro_regular_85"},
}};

std::string pagePath(const BitmapFontData& font) {
    return "fonts/bitmap/" + std::string(font.path) + ".png";
}
std::string descriptionPath(const BitmapFontData& font) {
    return "fonts/bitmap/" + std::string(font.path) + ".fnt";
}

/// Nine steps on the clock that nobody purges.
class Registration : public platform::Object {
public:
    platform::Callback<void()> completeCallback;
    size_t next = 0;
    bool isRunning = false;

    void registerNext() {
        Logger::logInfo(this, "init next font, left: " + std::to_string(FONTS.size() - next));
        if (next == FONTS.size()) {
            isRunning = false;
            std::exchange(completeCallback, nullptr)();
            return;
        }
        // The home screen waits for them: as many as a frame can spare.
        constexpr int MOST_OF_A_FRAME_MS = 8;
        const auto& loop = platform::Loop::current();
        const int64_t end = loop.now() + MOST_OF_A_FRAME_MS;
        do
            registerFont(FONTS[next++]);
        while (next < FONTS.size() && loop.now() < end);
        display::FrameClock::application().delayCall({this, &Registration::registerNext});
    }

private:
    void registerFont(const BitmapFontData& font) {
        Logger::logInfo(this, "register font " + std::string(font.family) + " size " + std::to_string(font.size));
        const auto description = EmbedsController::getInstance().loadRawBytesData(descriptionPath(font));
        const auto page = toolkit::TexturesManager::getInstance().getTextureFromEmbeds(pagePath(font), true);
        if (!page)
            Logger::logError(this, "Error get texture for bitmap font: " + std::string(font.family));
        else if (!description)
            Logger::logError(this, "Error get config for bitmap font: " + std::string(font.family));
        else
            toolkit::BitmapFonts::registerFont(font.family, page, *description);
    }
};

Registration& registration() {
    static const auto instance = platform::create<Registration>();
    return *instance;
}

} // namespace

bool BitmapFonts::inited() {
    return !registration().isRunning && registration().next == FONTS.size();
}

void BitmapFonts::init(platform::Callback<void()> completeCallback) {
    if (inited()) {
        completeCallback();
        return;
    }
    registration().completeCallback = std::move(completeCallback);
    if (!std::exchange(registration().isRunning, true))
        registration().registerNext();
}

void registerMainEmbeds() {
    std::vector<std::string> paths{
        "backgrounds/spacers/spacer_horizontal_short.png",
        "backgrounds/mini_bg/new/kayako_list_bg.png",
        "backgrounds/mini_bg/new/kayako_list_selected_bg.png",
        "backgrounds/kayako/new/kayako_bg.png",
        "backgrounds/mini_bg/new/input_bg.png",
        "backgrounds/kayako/new/kayako_button.png",
        "buttons/solid/button_solid_close_cloud_mouseover.png",
        "buttons/solid/button_solid_close_cloud_pressed.png",
        "buttons/solid/button_solid_close_cloud_upstate.png",
        "icons/20x20/check_ok.png",
        "icons/20x20/check_not_ok.png",
        "backgrounds/round_quad_bg.png",
        "test/cells/common/selector_s.png",
        "test/template/noise512.png",
        "test/template/border3.png",
    };
    for (const auto& font : FONTS) {
        paths.push_back(pagePath(font));
        paths.push_back(descriptionPath(font));
    }
    EmbedsController::getInstance().registerFiles(paths);
}

} // namespace game::fonts
