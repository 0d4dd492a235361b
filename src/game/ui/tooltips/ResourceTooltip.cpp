/*
 * Looks a resource up by its id and fills the title, picture and description from the record; an
 * unknown id changes nothing.
 */
#include "game/ui/tooltips/ResourceTooltip.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

void ResourceTooltip::setData(const std::any& data) {
    if (const auto* resourceId = std::any_cast<int>(&data))
        showResource(*resourceId);
}

// The addition follows the description with nothing between them, so the caller brings its own
// line breaks.
void ResourceTooltip::showResource(int resourceId, const std::string& addition) {
    const auto resource = dic().getResource(resourceId);
    if (!resource)
        return;
    title->setText(resource->title());
    // The small icon stands in when the record has no medium one.
    if (const auto& icon = resource->has_medium_icon() ? resource->medium_icon() : resource->small_icon();
        !icon.empty())
        iconImage->setTexture(textureOfLink(icon));
    descriptionField->setText(resource->description() + addition);
}

} // namespace game::ui
