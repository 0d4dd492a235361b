#include "game/ui/cards/ResourceCard.h"

#include "corelib/StringUtil.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

int ResourceCard::qualityId() {
    return dic().getParameterInt("items.resources_quality");
}

void ResourceCard::setResourceId(int resourceId) {
    const auto resource = dic().getResource(resourceId);
    showFace(resource ? resource->big_icon() : "");
    showQuality(qualityId());
}

void ResourceCard::setAmount(int amount) {
    showAmount(corelib::StringUtil::getShortNumberString(amount));
}

} // namespace game::ui
