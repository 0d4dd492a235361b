#pragma once

#include "game/screens/user/runes/WornSlot.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// A rune and its level, or a free place for one.
class RuneSlot : public WornItemSlot {
public:
    void setSelected(bool isSelected) override;

protected:
    RuneSlot() = default;
    void createChildren() override;
    void initInstance() override;
    void update() override;

private:
    std::shared_ptr<ui::GameImage> _bg;
    std::shared_ptr<ui::GameImage> _emptyIcon;
    std::shared_ptr<ui::RecordImage> _picture;
    std::shared_ptr<toolkit::SimpleGroup> _badge;
    std::shared_ptr<ui::GameTextField> _level;
};

} // namespace game::screens
