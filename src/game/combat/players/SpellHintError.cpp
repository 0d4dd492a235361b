#include "game/combat/players/SpellHintError.h"

#include "corelib/StringUtil.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/ui/GameImage.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using toolkit::HorizontalAlign;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double GAP = 5;
constexpr double WIDTH = 370;

} // namespace

SpellHintError::SpellHintError() : VerticalGroup(GAP, HorizontalAlign::CENTER) {}

void SpellHintError::initInstance() {
    VerticalGroup::initInstance();
    setWidth(WIDTH);
}

void SpellHintError::createChildren() {
    VerticalGroup::createChildren();
    _errorTextField = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER);
    _errorTextField->setWidth(WIDTH);

    _missing = add<toolkit::HorizontalGroup>(GAP, VerticalAlign::CENTER);
    _iconImage = _missing->add<toolkit::SmartImage>();
    _missingTextField = _missing->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
}

void SpellHintError::showTextError(const std::string& textKey) {
    _errorTextField->setTextKey(textKey);
    _missing->setVisible(false);
}

void SpellHintError::showErrorNotEnoughSkill(int skillId, int count) {
    _errorTextField->setTextKey("combat.spell.not_enough_skills");
    const auto skill = dic().getUserSkill(skillId);
    showMissing(skill ? skill->small_icon() : "", (skill ? skill->title() + " " : "") + std::to_string(count));
}

void SpellHintError::showErrorCooldown(int turnsLeft) {
    _errorTextField->setTextKey("combat.spell.cooldown");
    const auto skill = dic().getSpellSkill(proto::combat::SpellSkills::SS_COOLDOWN);
    showMissing(skill ? skill->big_icon() : "",
        std::to_string(turnsLeft) + " " + corelib::StringUtil::declension(turnsLeft, getText("declensions.turns")));
}

void SpellHintError::showMissing(const std::string& iconLink, const std::string& text) {
    _missing->setVisible(true);
    _iconImage->setVisible(!iconLink.empty());
    if (!iconLink.empty())
        _iconImage->setTexture(ui::textureOfLink(iconLink));
    _missingTextField->setText(text);
}

} // namespace game::combat
