#pragma once

#include "game/core/ResourcesData.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::ui {

/// A resource's icon, and how much of it. A tap tells what it is good for.
class ResourceRewardItem : public toolkit::HorizontalGroup {
public:
    enum class Icon { SMALL, MEDIUM };

    void setFontColor(uint32_t color);

protected:
    ResourceRewardItem(int resourceId, std::string text, const TextFormat& format, Icon icon)
        : HorizontalGroup(3, toolkit::VerticalAlign::CENTER), _resourceId(resourceId), _text(std::move(text)),
          _format(format), _icon(icon) {}
    void createChildren() override;

private:
    int _resourceId;
    std::string _text;
    TextFormat _format;
    Icon _icon;
    std::shared_ptr<GameTextField> _value;
};

/// All amounts of a price or a reward that are not 0, in a row.
class ResourcesView : public toolkit::HorizontalGroup {
public:
    using Icon = ResourceRewardItem::Icon;

    void setResources(const core::ResourcesData& resources);
    /// Of the amounts that are shown now.
    void setFontColor(uint32_t color);

protected:
    explicit ResourcesView(const TextFormat& format, Icon icon = Icon::SMALL)
        : HorizontalGroup(10, toolkit::VerticalAlign::CENTER), _format(format), _icon(icon) {}

private:
    TextFormat _format;
    Icon _icon;
};

} // namespace game::ui
