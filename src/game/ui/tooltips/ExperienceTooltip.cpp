/*
 * Shows the experience resource with a line added under its description: the text for the highest
 * level, or a template into which the points still to earn are put. With 500 needed and 420 held,
 * "left" is 80.
 */
#include "game/ui/tooltips/ExperienceTooltip.h"

#include "corelib/StringUtil.h"
#include "game/dictionary/Texts.h"
#include "proto/common.pb.h"

namespace game::ui {

void ExperienceTooltip::setData(const std::any& data) {
    const auto* about = std::any_cast<ExperienceTooltipData>(&data);
    if (!about)
        return;
    const std::string left = std::to_string(about->minValueForNextLevel - about->currentValue);
    showResource(proto::common::Resources::EXPERIENCE,
        "\n\n" + (about->isMaxLevel ? getText("tooltip.experience_max_level")
                                    : corelib::StringUtil::replacer(
                                          getText("tooltip.experience_for_next_level"), {{"left", left}})));
}

} // namespace game::ui
