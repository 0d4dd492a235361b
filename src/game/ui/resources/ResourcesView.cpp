#include "game/ui/resources/ResourcesView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/ui/RecordImage.h"
#include "game/ui/tooltips/ResourceTooltip.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

void ResourceRewardItem::createChildren() {
    HorizontalGroup::createChildren();
    if (const auto resource = dic().getResource(_resourceId)) {
        const bool isMedium = _icon == Icon::MEDIUM && resource->has_medium_icon();
        add<RecordImage>(isMedium ? resource->medium_icon() : resource->small_icon())->onLayer(10);
    }
    _value = add<GameTextField>(_format);
    _value->setText(_text);
    _value->onLayer(11);
    setTooltip<ResourceTooltip>(_resourceId);
}

void ResourceRewardItem::setFontColor(uint32_t color) {
    TextFormat format = _value->textFormat();
    format.color = color;
    _value->setTextFormat(format);
}

void ResourcesView::setResources(const core::ResourcesData& resources) {
    const auto former = children(); // Their pictures stay loaded until the new row has them.
    removeAllChildren();
    const auto& amounts = resources.resourcesRaw();
    for (size_t i = 0; i < amounts.size(); ++i) {
        if (amounts[i] == 0)
            continue;
        if (childCount() > 0) {
            const auto plus = add<GameTextField>(_format);
            plus->setText("+");
            plus->onLayer(11);
        }
        add<ResourceRewardItem>(
            int(i) + 1, (resources.isReward ? "+" : "") + std::to_string(amounts[i]), _format, _icon);
    }
    for (const auto& child : former)
        child->dispose();
}

void ResourcesView::setFontColor(uint32_t color) {
    for (const auto& child : children())
        if (auto* item = dynamic_cast<ResourceRewardItem*>(child.get()))
            item->setFontColor(color);
}

} // namespace game::ui
