#include "game/screens/settings/ReceivedGains.h"

#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"

namespace game::screens {

using managers::ItemsManager;
using managers::UserManager;

void ReceivedGains::initInstance() {
    ItemsManager::getInstance().addEventListener(ItemsManager::NEW_ITEM, {this, &ReceivedGains::handleNewItem});
    UserManager::getInstance().addEventListener(
        UserManager::RESOURCES_ADDED_BY_EVENT, {this, &ReceivedGains::handleResources});
}

void ReceivedGains::tell(platform::Callback<void(const Gain&)> listener) {
    _listener = std::move(listener);
    for (const auto& gain : _gains)
        _listener(gain);
}

void ReceivedGains::handleNewItem(platform::Event& event) {
    const auto* item = event.data<ItemsManager::NewItem>();
    if (item->deltaQuantity > 0)
        add({item->itemData, 0, item->deltaQuantity});
}

void ReceivedGains::handleResources(platform::Event& event) {
    const auto& amounts = event.data<core::ResourcesData>()->resourcesRaw();
    for (size_t i = 0; i < amounts.size(); ++i)
        if (amounts[i] > 0)
            add({nullptr, int(i) + 1, amounts[i]});
}

void ReceivedGains::add(Gain gain) {
    _gains.push_back(std::move(gain));
    _listener(_gains.back());
}

} // namespace game::screens
