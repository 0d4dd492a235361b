#include "game/combat/players/PlayerStatValueView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/duel.pb.h"
#include "toolkit/component/ScaleImage.h"

namespace game::combat {

using animation::AnimationContainer;
using toolkit::TexturesManager;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double WIDTH = 79;
constexpr double HEIGHT = 28;
constexpr double PLATE_ALPHA = 0.5;
constexpr double GAP = 4;
constexpr double ICON_SCALE = 0.8;

constexpr int ICON_LAYER = 1;
constexpr int TEXT_LAYER = 2;

} // namespace

void PlayerStatValueView::initInstance() {
    SimpleGroup::initInstance();
    setSize(WIDTH, HEIGHT);
    setTooltip<CombatSkillTooltip>(_about);
}

void PlayerStatValueView::createChildren() {
    SimpleGroup::createChildren();
    const auto plate =
        add<toolkit::ScaleImage>(TexturesManager::getInstance().getTextureFromEmbeds("backgrounds/round_quad_bg.png"));
    plate->setColor(0);
    plate->setAlpha(PLATE_ALPHA);
    plate->fill();

    _bgAnimation = add<AnimationContainer>("combat.right_stat_bg");
    _bgAnimation->setOffsetX(1);
    _bgAnimation->setOffsetY(2);
    _bgAnimation->center();

    const auto row = add<toolkit::HorizontalGroup>(GAP, VerticalAlign::CENTER);
    row->center();
    const auto icon = row->add<toolkit::SmartImage>();
    icon->setScale(ICON_SCALE);
    icon->onLayer(ICON_LAYER);
    if (const auto skill = dic().getUserSkill(_about.userSkillId))
        icon->setTexture(ui::textureOfLink(skill->small_icon()));
    _valueText = row->add<ui::GameTextField>(BitmapTextFormats::BOLD_16_GRADIENT);
    _valueText->onLayer(TEXT_LAYER);
}

void PlayerStatValueView::showValue(int value) {
    const auto before = std::exchange(_value, value);
    if (before == value)
        return;
    if (before)
        _bgAnimation->play({.state = value > *before ? "stats_up" : "stats_down"});
    _valueText->setText(std::to_string(value));
}

} // namespace game::combat
