/*
 * Describes a skill in the words for a gain or for a loss, picked by the sign of the value; zero
 * counts as a gain. Title, description and icon each fall back on their own to the skill's usual
 * ones.
 */
#include "game/ui/tooltips/SkillTooltip.h"

#include "game/ui/GameImage.h"
#include "proto/dictionary/duel.pb.h"

namespace game::ui {

namespace {

// Hands back one of its arguments by reference, so both must outlive the result; here they are
// fields of the skill's record.
const std::string& firstOf(const std::string& special, const std::string& usual) {
    return special.empty() ? usual : special;
}

} // namespace

void SkillTooltip::setData(const std::any& data) {
    const auto* about = std::any_cast<SkillTooltipData>(&data);
    if (!about || !about->skill)
        return;
    const auto& skill = *about->skill;
    const bool isGain = about->value >= 0;
    // A value of -5 takes negative_delta_title(), or title() if that is empty.
    title->setText(firstOf(isGain ? skill.positive_delta_title() : skill.negative_delta_title(), skill.title()));
    descriptionField->setText(
        firstOf(isGain ? skill.positive_delta_desc() : skill.negative_delta_desc(), skill.description()));
    const std::string& icon =
        firstOf(isGain ? skill.positive_delta_icon_big() : skill.negative_delta_icon_big(), skill.big_icon());
    if (!icon.empty())
        iconImage->setTexture(textureOfLink(icon));
}

} // namespace game::ui
