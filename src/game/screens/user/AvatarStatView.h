#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

#include <optional>

namespace game::screens {

/// One number of an avatar, and what is about to come on top of it. A tap tells what it is good for.
class AvatarStatView : public toolkit::SimpleGroup {
public:
    int skillId() const { return _skillId; }
    /// A number that changes before the player's eyes leaps.
    void setValue(int value);
    /// 0 hides it.
    void setDelta(int delta);

protected:
    explicit AvatarStatView(int skillId) : _skillId(skillId) {}
    void createChildren() override;
    void initInstance() override;

private:
    int _skillId;
    std::optional<int> _value;
    std::shared_ptr<toolkit::SimpleGroup> _number; ///< Without size, in the middle of the number: it grows from there.
    std::shared_ptr<ui::GameTextField> _valueText;
    std::shared_ptr<toolkit::SimpleGroup> _delta;
    std::shared_ptr<ui::GameTextField> _deltaText;
};

} // namespace game::screens
