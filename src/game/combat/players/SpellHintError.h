#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::combat {

/// Why a spell can't be cast now, with the sign and the amount of what is missing.
class SpellHintError : public toolkit::VerticalGroup {
public:
    void showTextError(const std::string& textKey);
    void showErrorNotEnoughSkill(int skillId, int count);
    void showErrorCooldown(int turnsLeft);

protected:
    SpellHintError();
    void initInstance() override;
    void createChildren() override;

private:
    void showMissing(const std::string& iconLink, const std::string& text);

    std::shared_ptr<ui::GameTextField> _errorTextField;
    std::shared_ptr<toolkit::HorizontalGroup> _missing;
    std::shared_ptr<toolkit::SmartImage> _iconImage;
    std::shared_ptr<ui::GameTextField> _missingTextField;
};

} // namespace game::combat
