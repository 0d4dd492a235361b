#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/buttons/GreenButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

class HeaderLayout : public toolkit::SimpleGroup {
public:
    static constexpr double HEIGHT = 102;

protected:
    HeaderLayout() = default;
    void createChildren() override;

    std::shared_ptr<GameImage> bgImage;
    std::shared_ptr<GreenButton> backButton;
    std::shared_ptr<GameTextField> titleTextField;
    std::shared_ptr<toolkit::HorizontalGroup> buttonsGroup;
    std::shared_ptr<GreenButton> settingsButton;
};

} // namespace game::ui
