/*
 * Adds a shadowed ribbon to a parent and returns the empty column inside it for the caller to
 * fill. The shadow is added before the column and so lies behind the texts.
 */
#include "game/screens/user/runes/NameRibbon.h"

#include "game/ui/GameImage.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

namespace {

constexpr double OVERHANG = 100;

} // namespace

std::shared_ptr<toolkit::VerticalGroup> addRibbon(toolkit::Group& parent) {
    const auto ribbon = parent.add<toolkit::SimpleGroup>();
    const auto shadow = ribbon->add<toolkit::HScale3Bar>(ui::textureOf("runes.shadow"), -1, 1);
    // Negative margins at the sides carry the shadow past the texts: a column 300 wide gets a
    // shadow of 500.
    shadow->fillWidth().center().margin().setTo(-OVERHANG, -OVERHANG, 0, 0);
    const auto texts = ribbon->add<toolkit::VerticalGroup>(0, toolkit::HorizontalAlign::CENTER);
    texts->center();
    return texts;
}

} // namespace game::screens
