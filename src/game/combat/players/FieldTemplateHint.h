#pragma once

#include "game/combat/players/BaseCombatSpellHint.h"

namespace game::combat {

class FieldTemplate;

/// Tells of a spell that is aimed at the field: which cells it takes, and what it leaves there.
class FieldTemplateHint : public BaseCombatSpellHint {
public:
    void showSpell(const SpellModel& spell) override;

protected:
    FieldTemplateHint() = default;
    void createChildren() override;
    void destroy() override;
    void setErrorVisible(bool isVisible) override;

private:
    void draw(const FieldTemplateData& data);
    void clearDrawing();

    std::shared_ptr<toolkit::SmartDisplayObjectContainer> _drawing;
    std::shared_ptr<FieldTemplate> _template;
};

} // namespace game::combat
