#pragma once

#include "toolkit/text/TextFormat.h"

namespace game::fonts {

/// The families of fonts in which the game is written.
struct BitmapFontFamilies {
    static constexpr std::string_view GOTHAM_MEDIUM_WHITE = "gotham";
    static constexpr std::string_view GOTHAM_MEDIUM_GRADIENT = "gotham_gradient";
    static constexpr std::string_view GOTHAM_MEDIUM_GOLD = "gotham_gold";
    static constexpr std::string_view GOTHAM_BOLD_GRADIENT = "gotham_bold_gradient";
    static constexpr std::string_view MYRIAD_PRO_REGULAR = "myriad_pro";
};

/// All styles of text. Some names say a size or an alignment that their style does not have: screens are laid out for
/// what it is.
struct BitmapTextFormats : BitmapFontFamilies {
    using Format = toolkit::TextFormat;

    static constexpr Format ERROR{GOTHAM_MEDIUM_WHITE, 30, 0xFF0000, "center"};
    static constexpr Format WINDOW_TITLE{GOTHAM_MEDIUM_WHITE, 30, 0xFFFFFF, "center"};
    static constexpr Format WINDOW_TEXT{GOTHAM_MEDIUM_WHITE, 21, 0xCCCCCC, "center"};
    static constexpr Format TURN_COUNTER{MYRIAD_PRO_REGULAR, 85, 0xFFFFFF, "center"};
    static constexpr Format MEDIUM_16_TITLE_LEFT{GOTHAM_MEDIUM_WHITE, 16, 0xA86E74};
    static constexpr Format MEDIUM_21_TITLE_LEFT{GOTHAM_MEDIUM_WHITE, 21, 0xA86E74};
    static constexpr Format MEDIUM_24_TITLE_LEFT{GOTHAM_MEDIUM_WHITE, 24, 0xA86E74};
    static constexpr Format MEDIUM_30_TITLE_LEFT{GOTHAM_MEDIUM_WHITE, 30, 0xA86E74};
    static constexpr Format MEDIUM_16_GRADIENT{GOTHAM_MEDIUM_GRADIENT, 16};
    static constexpr Format MEDIUM_20_GRADIENT{GOTHAM_MEDIUM_GRADIENT, 20};
    static constexpr Format MEDIUM_16_WHITE_LEFT{GOTHAM_MEDIUM_WHITE, 16};
    static constexpr Format MEDIUM_18_WHITE_LEFT{GOTHAM_MEDIUM_WHITE, 18};
    static constexpr Format MEDIUM_21_WHITE_CENTER{GOTHAM_MEDIUM_WHITE, 21, 0xFFFFFF, "center"};
    static constexpr Format MEDIUM_21_WHITE_LEFT{GOTHAM_MEDIUM_WHITE, 21, 0xFFFFFF, "center"};
    static constexpr Format MEDIUM_21_WHITE{GOTHAM_MEDIUM_WHITE, 21, 0xFFFFFF, "center"};
    static constexpr Format MEDIUM_22_WHITE_LEFT{GOTHAM_MEDIUM_WHITE, 21, 0xFFFFFF, "center"};
    static constexpr Format MEDIUM_24_WHITE_LEFT{GOTHAM_MEDIUM_WHITE, 24};
    static constexpr Format MEDIUM_24_YELLOW{GOTHAM_MEDIUM_WHITE, 24, 0xFDE16A};
    static constexpr Format MEDIUM_26_WHITE{GOTHAM_MEDIUM_WHITE, 26};
    static constexpr Format MEDIUM_28_WHITE{GOTHAM_MEDIUM_WHITE, 28};
    static constexpr Format MEDIUM_30_WHITE_LEFT{GOTHAM_MEDIUM_WHITE, 30};
    static constexpr Format MEDIUM_30_WHITE{GOTHAM_MEDIUM_WHITE, 30};
    static constexpr Format MEDIUM_30_WHITE_CENTER{GOTHAM_MEDIUM_WHITE, 30, 0xFFFFFF, "center"};
    static constexpr Format MEDIUM_32_WHITE{GOTHAM_MEDIUM_WHITE, 32};
    static constexpr Format MEDIUM_36_WHITE{GOTHAM_MEDIUM_WHITE, 36};
    static constexpr Format MEDIUM_38_WHITE_LEFT{GOTHAM_MEDIUM_WHITE, 38};
    static constexpr Format MEDIUM_40_WHITE{GOTHAM_MEDIUM_WHITE, 38};
    static constexpr Format MEDIUM_46_WHITE{GOTHAM_MEDIUM_WHITE, 46};
    static constexpr Format MEDIUM_50_WHITE{GOTHAM_MEDIUM_WHITE, 50};
    static constexpr Format MEDIUM_54_WHITE{GOTHAM_MEDIUM_WHITE, 54};
    static constexpr Format MEDIUM_66_WHITE{GOTHAM_MEDIUM_WHITE, 66};
    static constexpr Format MEDIUM_30_GRAY{GOTHAM_MEDIUM_WHITE, 30, 0x9F8A8B};
    static constexpr Format MEDIUM_36_MEDIUM_GRAY{GOTHAM_MEDIUM_WHITE, 36, 0x888888};
    static constexpr Format MEDIUM_38_DARK_GREEN{GOTHAM_MEDIUM_WHITE, 38, 0x1F4D34};
    static constexpr Format MEDIUM_40_DARK_GREEN{GOTHAM_MEDIUM_WHITE, 40, 0x1F4D34};
    static constexpr Format MEDIUM_60_DARK_GREEN{GOTHAM_MEDIUM_WHITE, 60, 0x1F4D34};
    static constexpr Format BOLD_16_GRADIENT{GOTHAM_BOLD_GRADIENT, 16};
    static constexpr Format MEDIUM_30_ORANGE{GOTHAM_MEDIUM_WHITE, 30, 0xC9640A};
    static constexpr Format MEDIUM_21_GRADIENT{GOTHAM_MEDIUM_GRADIENT, 21, 0xFFFFFF, "left", -7};
    static constexpr Format MEDIUM_28_GRADIENT{GOTHAM_MEDIUM_GRADIENT, 28, 0xFFFFFF, "left", -7};
    static constexpr Format MEDIUM_30_GRADIENT{GOTHAM_MEDIUM_GRADIENT, 30, 0xFFFFFF, "left", -7};
    static constexpr Format MEDIUM_36_GRADIENT{GOTHAM_MEDIUM_GRADIENT, 36, 0xFFFFFF, "left", -7};
    static constexpr Format MEDIUM_38_GRADIENT{GOTHAM_MEDIUM_GRADIENT, 38, 0xFFFFFF, "left", -7};
    static constexpr Format MEDIUM_40_GRADIENT{GOTHAM_MEDIUM_GRADIENT, 40, 0xFFFFFF, "left", -7};
    static constexpr Format MEDIUM_50_GRADIENT{GOTHAM_MEDIUM_GRADIENT, 50, 0xFFFFFF, "left", -7};
    static constexpr Format MEDIUM_21_YELLOW{GOTHAM_MEDIUM_WHITE, 21, 0xF0CA57};
    static constexpr Format MEDIUM_32_YELLOW{GOTHAM_MEDIUM_WHITE, 32, 0xF0CA57};
    static constexpr Format MEDIUM_24_GOLD{GOTHAM_MEDIUM_GOLD, 24};
    static constexpr Format MEDIUM_60_GOLD{GOTHAM_MEDIUM_GOLD, 60};
    static constexpr Format MEDIUM_21_LIGHT_BLUE{GOTHAM_MEDIUM_WHITE, 21, 0x7FE9F4};
    static constexpr Format MEDIUM_50_LIGHT_BLUE{GOTHAM_MEDIUM_WHITE, 50, 0x7FE9F4};
    static constexpr Format MEDIUM_30_LIGHT_GRAY{GOTHAM_MEDIUM_WHITE, 30, 0xCCCCCC};
    static constexpr Format MEDIUM_30_ERROR{GOTHAM_MEDIUM_WHITE, 30, 0xE73857};
    static constexpr Format MEDIUM_50_BLACK{GOTHAM_MEDIUM_WHITE, 50, 0x000000};
};

/// The colours of texts that are not those of a style.
struct TextColors {
    static constexpr uint32_t COLOR_BUTTON_LABEL = 0xFFFFFF;
    static constexpr uint32_t COLOR_BUTTON_LABEL_DISABLED = 0xDADADA;
    static constexpr uint32_t COLOR_TITLE = 0xA86E74;
    static constexpr uint32_t COLOR_DESCRIPTION = 0x7B6773;
    static constexpr uint32_t COLOR_DESCRIPTION_LIGHT = 0xB69A92;
    static constexpr uint32_t COLOR_DESCRIPTION_DARK = 0x4C250A;
    static constexpr uint32_t COLOR_WHITE = 0xFFFFFF;
    static constexpr uint32_t COLOR_LIGHT_GRAY = 0xCCCCCC;
    static constexpr uint32_t COLOR_GRAY = 0x9F8A8B;
    static constexpr uint32_t COLOR_MEDIUM_GRAY = 0x888888;
    static constexpr uint32_t COLOR_YELLOW = 0xF0CA57;
    static constexpr uint32_t COLOR_YELLOW_2 = 0xFDE16A;
    static constexpr uint32_t COLOR_BLUE = 0x2FABBA;
    static constexpr uint32_t COLOR_LIGHT_BLUE = 0x7FE9F4;
    static constexpr uint32_t COLOR_BLACK = 0x000000;
    static constexpr uint32_t COLOR_JACKPOT = 0x581E03;
    static constexpr uint32_t COLOR_DARK_GREEN = 0x1F4D34;
    static constexpr uint32_t COLOR_ORANGE = 0xC9640A;
    static constexpr uint32_t COLOR_BROWN = 0x5E311B;
    static constexpr uint32_t COLOR_NA = 0xE73857;
};

} // namespace game::fonts
