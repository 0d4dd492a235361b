#pragma once

#include "game/data/RewardData.h"
#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::ui {

/// A resource's icon, and how much of it there may be: "6 - 15". A tap tells what it is good for.
class ResourceRange : public toolkit::HorizontalGroup {
public:
    enum class Icon { SMALL, MEDIUM };

    void setResource(const data::ResourceRangeData& resource);
    /// Before the numbers: "+".
    void setPrefix(std::string prefix);
    /// "1.5K"
    void setShortValue(bool isShort);

protected:
    explicit ResourceRange(const TextFormat& format = BitmapTextFormats::MEDIUM_30_WHITE, Icon icon = Icon::SMALL)
        : HorizontalGroup(0, toolkit::VerticalAlign::CENTER), _format(format), _iconKind(icon) {}
    void createChildren() override;

private:
    void updateText();

    TextFormat _format;
    Icon _iconKind;
    data::ResourceRangeData _resource{};
    std::string _prefix;
    bool _isShort = false;
    std::shared_ptr<RecordImage> _icon;
    std::shared_ptr<GameTextField> _value;
};

} // namespace game::ui
