#include "game/ui/header/ResourceCounter.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "game/ui/tooltips/ResourceTooltip.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

namespace game::ui {

using managers::UserManager;

void ResourceCounter::initInstance() {
    HeaderCounter::initInstance();
    if (const auto resource = dic().getResource(_resourceId))
        iconImage->setTexture(textureOfLink(resource->medium_icon()));
    setTooltip<ResourceTooltip>(_resourceId);
    UserManager::getInstance().addEventListener(UserManager::RESOURCES_CHANGED, {this, &ResourceCounter::follow});
}

void ResourceCounter::update() {
    const int amount = UserManager::getInstance().resources().amount(_resourceId);
    moveTo(amount);
    const auto resource = dic().getResource(_resourceId);
    setButton(resource && (resource->has_max_limit() ? amount < resource->max_limit() : resource->has_option_id()));
}

void ResourceCounter::handleTriggered() {
    HeaderCounter::handleTriggered();
    toolkit::TooltipOrganizer::hideCurrentTooltip();
    UserManager::getInstance().openBank(_resourceId);
}

} // namespace game::ui
