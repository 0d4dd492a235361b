#pragma once

#include "game/data/ItemData.h"
#include "game/ui/buttons/PlainButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/VerticalGroup.h"

#include <vector>

namespace game::screens {

/// What a rune does in a duel: a strip of icons. A tap opens it and tells more, another one closes it.
class RuneSpellsView : public ui::PlainButton {
public:
    void setItemData(const data::ItemData& rune);

protected:
    RuneSpellsView() = default;
    void createChildren() override;
    void initInstance() override;
    void handleTriggered() override;

private:
    double descriptionAlpha() const { return _descriptionAlpha; }
    void setDescriptionAlpha(double alpha);

    bool _isOpen = false;
    double _descriptionAlpha = 0;
    std::shared_ptr<toolkit::VerticalGroup> _column;
    std::vector<std::shared_ptr<ui::GameTextField>> _descriptions;
};

} // namespace game::screens
