#pragma once

#include "game/screens/BaseScreen.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace toolkit {
class HorizontalScrollableGroup;
}

namespace game::screens {

/// All medals that there are: what is to be taken comes first, what is complete last.
class MedalsScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::MEDALS;

protected:
    MedalsScreen();
    void createChildren() override;
    void initInstance() override;

private:
    void handleTriggersChanged();
    void showMedals();
    void fillNearCards();

    std::shared_ptr<toolkit::HorizontalScrollableGroup> _strip;
    std::shared_ptr<toolkit::HorizontalGroup> _medalsContainer;
    std::shared_ptr<ui::GameTextField> _medalsProgressText;
};

} // namespace game::screens
