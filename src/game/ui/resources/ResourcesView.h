#pragma once

#include "game/core/ResourcesData.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::ui {

/// A resource's icon, and how much of it.
class ResourceRewardItem : public toolkit::HorizontalGroup {
public:
    enum class Icon { SMALL, MEDIUM };

protected:
    ResourceRewardItem(int resourceId, std::string text, const TextFormat& format, Icon icon)
        : _resourceId(resourceId), _text(std::move(text)), _format(format), _icon(icon) {}
    void createChildren() override;

private:
    int _resourceId;
    std::string _text;
    TextFormat _format;
    Icon _icon;
};

/// All amounts of a price or a reward that are not 0, in a row.
class ResourcesView : public toolkit::HorizontalGroup {
public:
    void setResources(const core::ResourcesData& resources);

protected:
    explicit ResourcesView(const TextFormat& format) : _format(format) {}
    void initInstance() override;

private:
    TextFormat _format;
};

} // namespace game::ui
