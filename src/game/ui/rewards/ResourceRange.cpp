#include "game/ui/rewards/ResourceRange.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/ui/tooltips/ResourceTooltip.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

void ResourceRange::createChildren() {
    HorizontalGroup::createChildren();
    _icon = add<RecordImage>();
    _value = add<GameTextField>(_format);
}

void ResourceRange::setResource(const data::ResourceRangeData& resource) {
    if (resource == _resource)
        return;
    _resource = resource;
    if (const auto record = dic().getResource(resource.id)) {
        const bool isMedium = _iconKind == Icon::MEDIUM && record->has_medium_icon();
        _icon->setLink(isMedium ? record->medium_icon() : record->small_icon());
    }
    updateText();
    setTooltip<ResourceTooltip>(resource.id);
}

void ResourceRange::setPrefix(std::string prefix) {
    _prefix = std::move(prefix);
    updateText();
}

void ResourceRange::setShortValue(bool isShort) {
    _isShort = isShort;
    updateText();
}

void ResourceRange::updateText() {
    _value->setText(_resource.id == 0 ? "" : _prefix + _resource.formatString(_isShort));
}

} // namespace game::ui
