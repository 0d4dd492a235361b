#include "game/screens/main/IndexButtonsRow.h"

#include "game/managers/ContentLockManager.h"
#include "game/managers/MedalsManager.h"
#include "game/managers/RatingManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"

namespace game::screens {

using managers::ContentLockConsts;
using navigation::ScreenManager;

void IndexButtonsRow::initInstance() {
    HorizontalGroup::initInstance();
    setGap(25);
    setRenderByLayersEnabled(true);
    addButton("index.news.button", "index.news.label", "interface_duga_1", ContentLockConsts::NEWS, ScreenNames::NEWS);
    addButton("index.collections.button", "index.collections.label", "interface_duga_2", ContentLockConsts::MEDALS,
        ScreenNames::MEDALS)
        ->indicator()
        .addChangesIndicator(managers::MedalsManager::getInstance().hasMedalRewardsIndicator());
    addButton("index.tournament.button", "index.tournament.label", "interface_duga_3", ContentLockConsts::TOURNAMENT,
        ScreenNames::TOURNAMENT);
    addButton("index.rating.button", "index.rating.label", "interface_duga_4", 0, ScreenNames::RATING);
    addButton("index.mini_ratings.button", "index.mini_ratings.button", "interface_duga_5",
        ContentLockConsts::MINI_RATING, ScreenNames::MINI_RATINGS)
        ->indicator()
        .addChangesIndicator(managers::RatingManager::getInstance().miniRatingsIndicator());
}

std::shared_ptr<IndexButton> IndexButtonsRow::addButton(
    const char* textureKey, const char* labelKey, const char* soundKey, int contentLockId, const char* screen) {
    const auto button = add<IndexButton>(textureKey, labelKey, soundKey);
    if (contentLockId != 0)
        button->indicator().setContentLockId(contentLockId);
    button->addEventListener(
        IndexButton::TRIGGERED, {this, [screen] { ScreenManager::getInstance().openScreenByName(screen); }});
    return button;
}

} // namespace game::screens
