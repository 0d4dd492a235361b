#include "game/combat/players/CastSpellUserSkillsPrice.h"

#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"

namespace game::combat {

using toolkit::VerticalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double GAP = 15;
constexpr double ICON_GAP = 4;
constexpr double ICON_SIZE = 20;

constexpr int ICON_LAYER = 4;
constexpr int TEXT_LAYER = 5;

} // namespace

CastSpellUserSkillsPrice::CastSpellUserSkillsPrice() : HorizontalGroup(GAP) {}

void CastSpellUserSkillsPrice::initInstance() {
    HorizontalGroup::initInstance();
    setTouchable(false);
}

void CastSpellUserSkillsPrice::addPrices(const std::vector<data::SkillStatData>& prices) {
    for (const auto& price : prices) {
        const auto row = add<HorizontalGroup>(ICON_GAP, VerticalAlign::CENTER);
        const auto icon = row->add<toolkit::SmartImage>(ui::textureOfLink(price.iconKey()));
        icon->setSize(ICON_SIZE, ICON_SIZE);
        icon->onLayer(ICON_LAYER);
        const auto amount = row->add<ui::GameTextField>(BitmapTextFormats::BOLD_16_GRADIENT);
        amount->onLayer(TEXT_LAYER);
        amount->setText(std::to_string(price.value));
    }
}

} // namespace game::combat
