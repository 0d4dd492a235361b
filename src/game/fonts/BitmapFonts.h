#pragma once

#include "game/fonts/BitmapTextFormats.h"
#include "platform/Callback.h"

namespace game::fonts {

/// The game's own fonts, which travel with the program.
class BitmapFonts : public BitmapFontFamilies {
public:
    static bool inited();
    /// Registers them, one a frame, so that the loading screen goes on moving; then calls. A font that is missing is
    /// reported, and texts take another of its family.
    static void init(platform::Callback<void()> completeCallback);

    /// The font of the system's own text fields: what the player types.
    static constexpr const char* FONT_NAME_GOTHAM_MEDIUM = "GothamMedium_EMB";
};

/// Tells the toolkit which files lie beside the program.
void registerMainEmbeds();

} // namespace game::fonts
