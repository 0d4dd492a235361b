#pragma once

#include "display/TouchEvent.h"
#include "game/combat/field/CombatField.h"
#include "game/combat/field/FieldTemplate.h"

#include <map>
#include <optional>

namespace game::combat {

/// Lets the player aim a spell: the shape of its cells follows his finger over the field, and a tap casts it there or
/// gives it up.
class FieldTemplatesManager : public platform::EventDispatcher {
public:
    /// Data: the `Position` aimed at.
    static constexpr std::string_view TEMPLATE_POINTED_EVENT = "templatePointed";
    static constexpr std::string_view TEMPLATE_CANCELED_EVENT = "templateCanceled";

    /// Until it is hidden, the field takes no touches.
    void showTemplate(const FieldTemplateData& data);
    void hideTemplate();

    /// Only a tap on this cell counts, and the spell can't be given up.
    void setTutorialPosition(Position position) { _tutorialPosition = position; }
    void resetTutorialPosition() { _tutorialPosition.reset(); }

protected:
    explicit FieldTemplatesManager(std::shared_ptr<CombatField> field) : _field(std::move(field)) {}
    void destroy() override;

private:
    void handleTouch(display::TouchEvent& event);
    void moveTo(display::Point globalPoint);
    void point();
    void cancel();

    std::shared_ptr<CombatField> _field;
    std::map<std::pair<int, int>, std::shared_ptr<FieldTemplate>> _templates; ///< By spell and effect.
    std::shared_ptr<display::Sprite> _borderLayer;                            ///< Shows no more than the field.
    std::shared_ptr<FieldTemplate> _template;                                 ///< The one shown, if any.
    std::shared_ptr<display::DisplayObject> _stage;                           ///< Its touches are heard meanwhile.
    std::optional<Position> _aimedAt;
    bool _hasCell = false;
    bool _isDown = false; ///< A touch has begun since the template is shown.
    std::optional<Position> _tutorialPosition;
};

} // namespace game::combat
