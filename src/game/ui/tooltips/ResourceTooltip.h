#pragma once

#include "game/ui/tooltips/TitleAndImageTooltip.h"

namespace game::ui {

/// What a resource is good for. Its data is the resource's id, an `int`.
class ResourceTooltip : public TitleAndImageTooltip {
public:
    void setData(const std::any& data) override;

protected:
    ResourceTooltip() = default;
    void showResource(int resourceId, const std::string& addition = {});
};

} // namespace game::ui
