#include "game/combat/players/CombatSkillTooltip.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/duel.pb.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::combat {

using toolkit::VerticalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double GAP = 10;
constexpr double WIDTH = 600;
constexpr double CELL_BOX = 125;
constexpr double CELL_SCALE = 1.5;
constexpr double CELL_GAP = 15;
constexpr double CELL_ROW_MARGIN = 5;

} // namespace

void CombatSkillTooltip::createChildren() {
    BaseTooltip::createChildren();
    const auto column = content()->add<toolkit::VerticalGroup>(GAP);
    _title = column->add<ui::TooltipTitle>();
    _skillDescriptionField = column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    _skillDescriptionField->setWidth(WIDTH);

    _cellRow = column->add<toolkit::HorizontalGroup>(CELL_GAP, VerticalAlign::CENTER);
    _cellRow->margin().setTop(CELL_ROW_MARGIN);
    const auto box = _cellRow->add<toolkit::SimpleGroup>();
    box->setSize(CELL_BOX, CELL_BOX);
    _cellIcon = box->add<toolkit::SmartImage>();
    _cellIcon->setScale(CELL_SCALE);
    _cellIcon->center();
    _cellDescriptionField = _cellRow->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    _cellDescriptionField->setWidth(WIDTH - CELL_BOX - CELL_GAP);
}

void CombatSkillTooltip::setData(const std::any& data) {
    const auto* about = std::any_cast<CombatSkillTooltipData>(&data);
    if (!about)
        return;
    if (const auto skill = dic().getUserSkill(about->userSkillId)) {
        _title->setText(skill->title());
        _skillDescriptionField->setText(skill->description());
    }
    const auto cell = dic().getCell(about->cellId);
    _cellRow->setVisible(cell != nullptr);
    if (!cell)
        return;
    _cellIcon->setTexture(ui::textureOfLink(cell->picture()));
    _cellDescriptionField->setText(cell->description());
}

} // namespace game::combat
