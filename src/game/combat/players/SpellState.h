#pragma once

#include "game/combat/model/SpellModel.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

/// Lies over the picture of a spell that can't be cast now and shows why: silence, how long it gathers strength, what
/// is missing.
class SpellState : public toolkit::SimpleGroup {
public:
    void init(const std::shared_ptr<SpellModel>& spellModel);

protected:
    SpellState() = default;
    void initInstance() override;
    void createChildren() override;

private:
    void showCurrentState();
    toolkit::TexturePtr reasonIcon() const;

    std::shared_ptr<SpellModel> _spellModel;
    std::shared_ptr<ui::GameTextField> _cooldownText;
    std::shared_ptr<toolkit::SmartImage> _reasonIcon;
};

} // namespace game::combat
