#pragma once

#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "game/ui/tooltips/BaseTooltip.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

/// The base of tooltips of items and spells: the picture beside the name, and below what it is for.
class ThingTooltip : public BaseTooltip {
protected:
    ThingTooltip() = default;
    void createChildren() override;

    void showThing(const std::string& iconLink, const std::string& title, const std::string& description);
    /// For what else there is to say.
    const std::shared_ptr<toolkit::VerticalGroup>& column() const { return _column; }
    void addSeparator();

private:
    std::shared_ptr<toolkit::VerticalGroup> _column;
    std::shared_ptr<RecordImage> _icon;
    std::shared_ptr<GameTextField> _title;
    std::shared_ptr<GameTextField> _description;
};

} // namespace game::ui
