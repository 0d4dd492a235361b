#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

/// How the tournament goes, in words.
class TournamentRulesPage : public toolkit::HorizontalGroup {
protected:
    TournamentRulesPage() : HorizontalGroup(40, toolkit::VerticalAlign::CENTER) {}
    void createChildren() override;
    void initInstance() override;

private:
    void update();

    std::shared_ptr<ui::GameTextField> _description;
};

} // namespace game::screens
