#pragma once

#include "game/ui/tooltips/TitleAndImageTooltip.h"

namespace proto::main::dictionaryData {
class Skill;
}

namespace game::ui {

struct SkillTooltipData {
    std::shared_ptr<const proto::main::dictionaryData::Skill> skill;
    int value = 0;
};

/// What a skill is for. A gain and a loss may be told in their own words. Its data is a `SkillTooltipData`.
class SkillTooltip : public TitleAndImageTooltip {
public:
    void setData(const std::any& data) override;

protected:
    SkillTooltip() = default;
};

} // namespace game::ui
