#pragma once

#include "game/data/ItemData.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// How much of one skill a rune gives. A tap tells what the skill is for.
class RuneSkillView : public toolkit::SimpleGroup {
public:
    void showValueOf(const data::ItemData& rune);

protected:
    explicit RuneSkillView(int skillId) : _skillId(skillId) {}
    void createChildren() override;
    void initInstance() override;

private:
    int _skillId;
    std::shared_ptr<ui::GameTextField> _value;
};

} // namespace game::screens
