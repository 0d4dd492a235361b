#pragma once

#include "game/ui/tooltips/BaseTooltip.h"
#include "game/ui/tooltips/TooltipTitle.h"
#include "toolkit/component/SmartImage.h"

namespace game::ui {

/// The base of tooltips that show a thing with its name, its picture and what it is for.
class TitleAndImageTooltip : public BaseTooltip {
protected:
    TitleAndImageTooltip() = default;
    void createChildren() override;

    std::shared_ptr<TooltipTitle> title;
    std::shared_ptr<toolkit::SmartImage> iconImage;
    std::shared_ptr<GameTextField> descriptionField;
};

} // namespace game::ui
