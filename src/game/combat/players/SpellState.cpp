#include "game/combat/players/SpellState.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"

#include <algorithm>

namespace game::combat {

using proto::combat::SpellSkills;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double SIZE = 70;
constexpr double PLATE_OVERHANG = 6;
/// One still sees which spell it is.
constexpr double PLATE_ALPHA = 0.7;
constexpr double REASON_SIZE = 46;

constexpr int ICON_LAYER = 2;
constexpr int TEXT_LAYER = 3;

toolkit::TexturePtr textureOfSkill(const std::shared_ptr<const proto::main::dictionaryData::Skill>& skill, bool isBig) {
    return skill ? ui::textureOfLink(isBig ? skill->big_icon() : skill->small_icon()) : nullptr;
}

} // namespace

void SpellState::initInstance() {
    SimpleGroup::initInstance();
    setSize(SIZE, SIZE);
}

void SpellState::createChildren() {
    SimpleGroup::createChildren();
    const auto plate = add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"));
    plate->fill().center().margin().setTo(-PLATE_OVERHANG);
    plate->setAlpha(PLATE_ALPHA);
    const auto row = add<toolkit::HorizontalGroup>(0, VerticalAlign::CENTER);
    row->center();
    _cooldownText = row->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_GRADIENT);
    _cooldownText->onLayer(TEXT_LAYER);
    _reasonIcon = row->add<toolkit::SmartImage>();
    _reasonIcon->onLayer(ICON_LAYER);
}

void SpellState::init(const std::shared_ptr<SpellModel>& spellModel) {
    _spellModel = spellModel;
    _spellModel->addEventListener(SpellModel::SPELL_CHANGED, {this, &SpellState::showCurrentState});
    showCurrentState();
}

void SpellState::showCurrentState() {
    const auto state = _spellModel->state();
    setVisible(state != SpellModel::STATE_ACTIVE);
    if (!visible())
        return;
    _cooldownText->setVisible(state == SpellModel::STATE_COOLDOWN);
    _cooldownText->setText(std::to_string(_spellModel->cooldownTurnsLeft()));
    _reasonIcon->setTexture(reasonIcon());
    _reasonIcon->setScale(1);
    _reasonIcon->setScale(std::min(1.0, REASON_SIZE / std::max(1.0, _reasonIcon->height())));
}

toolkit::TexturePtr SpellState::reasonIcon() const {
    switch (_spellModel->state()) {
    case SpellModel::STATE_SILENCE:
        return textureOfSkill(dic().getSpellSkill(SpellSkills::SS_SILENCE), false);
    case SpellModel::STATE_COOLDOWN:
        return textureOfSkill(dic().getSpellSkill(SpellSkills::SS_CURR_COOLDOWN), false);
    case SpellModel::STATE_NOT_ENOUGH_USER_SKILLS:
        return textureOfSkill(dic().getUserSkill(_spellModel->notEnoughUserSkillId()), true);
    case SpellModel::STATE_OUT_OF_BOUNDS:
        return ui::textureOf("combat.spell.out_of_bounds");
    case SpellModel::STATE_ACTIVE:
        break;
    }
    return nullptr;
}

} // namespace game::combat
