/*
 * Turns one skill line into title, icon and text, choosing between the skill's wording for gains,
 * for losses and its plain one. Every method reads `skillDic`, so it must be set.
 */
#include "game/data/SkillStatData.h"

#include "corelib/StringUtil.h"
#include "game/data/SkillsUtils.h"
#include "proto/dictionary/duel.pb.h"

namespace game::data {

int SkillStatData::skillId() const {
    return skillDic->skill_id();
}

std::string SkillStatData::title() const {
    // Zero counts as a gain. An empty wording falls back to the plain title.
    const std::string& changed = value >= 0 ? skillDic->positive_delta_title() : skillDic->negative_delta_title();
    return isModifier && !changed.empty() ? changed : skillDic->title();
}

std::string SkillStatData::iconKey() const {
    const std::string& changed = value >= 0 ? skillDic->positive_delta_icon() : skillDic->negative_delta_icon();
    return isModifier && !changed.empty() ? changed : skillDic->small_icon();
}

bool SkillStatData::hasDeltaIcon() const {
    return value >= 0 ? skillDic->has_positive_delta_icon() : skillDic->has_negative_delta_icon();
}

std::string SkillStatData::formatValue() const {
    const std::string text = SkillsUtils::formatValue(value, skillId(), isRelative);
    // The value also picks which form of the word follows.
    return appendix.empty() ? text : text + " " + corelib::StringUtil::declension(value, appendix);
}

} // namespace game::data
