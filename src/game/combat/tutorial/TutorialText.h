#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::combat {

/// What the tutorial says, in a box with an arrow towards the player who speaks.
class TutorialText : public toolkit::SimpleGroup {
public:
    void setText(const std::string& text);
    void setLeftAlign(bool isLeft);

protected:
    TutorialText() = default;
    void createChildren() override;

private:
    std::shared_ptr<toolkit::SimpleGroup> _arrowHolder;
    std::shared_ptr<ui::GameImage> _arrow;
    std::shared_ptr<ui::GameTextField> _text;
};

} // namespace game::combat
