#include "game/ui/resources/ResourcesView.h"

#include "game/assets/GameTexturesManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary_records.pb.h"
#include "toolkit/component/SmartImage.h"

namespace game::ui {

using toolkit::VerticalAlign;

void ResourceRewardItem::createChildren() {
    HorizontalGroup::createChildren();
    setGap(3);
    setVAlign(VerticalAlign::CENTER);
    if (const auto resource = dic().getResource(_resourceId))
        add<toolkit::SmartImage>(assets::GameTexturesManager::getInstance().getTextureByDicLink(
            _icon == Icon::SMALL ? resource->small_icon() : resource->medium_icon()));
    add<GameTextField>(_format)->setText(_text);
}

void ResourcesView::initInstance() {
    HorizontalGroup::initInstance();
    setGap(10);
    setVAlign(VerticalAlign::CENTER);
}

void ResourcesView::setResources(const core::ResourcesData& resources) {
    removeAllChildren(true);
    const auto& amounts = resources.resourcesRaw();
    for (size_t i = 0; i < amounts.size(); ++i) {
        if (amounts[i] == 0)
            continue;
        if (childCount() > 0)
            add<GameTextField>(_format)->setText("+");
        add<ResourceRewardItem>(int(i) + 1, std::to_string(amounts[i]), _format, ResourceRewardItem::Icon::SMALL);
    }
}

} // namespace game::ui
