#pragma once

#include "game/data/ItemData.h"
#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::ui {

/// An item's picture, and how many there are. A tap tells what it is.
class ItemRewardView : public toolkit::HorizontalGroup {
public:
    void setItem(const std::shared_ptr<data::ItemData>& item);
    /// Before the number: "x".
    void setPrefix(std::string prefix);

protected:
    explicit ItemRewardView(const TextFormat& format = BitmapTextFormats::MEDIUM_30_WHITE)
        : HorizontalGroup(0, toolkit::VerticalAlign::CENTER), _format(format) {}
    void createChildren() override;

private:
    void updateText();

    TextFormat _format;
    std::shared_ptr<data::ItemData> _item;
    std::string _prefix;
    std::shared_ptr<RecordImage> _icon;
    std::shared_ptr<GameTextField> _value;
};

} // namespace game::ui
