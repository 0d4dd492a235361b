#include "game/screens/user/runes/RuneActions.h"

#include "game/data/ItemsUtils.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using core::ResourcesData;
using data::ItemsUtils;

std::string RuneActions::textKey(RuneAction action) {
    switch (action) {
    case RuneAction::UPGRADE:
        return "runes.actions.upgrade";
    case RuneAction::UPGRADE_GUARANTEED:
        return "runes.actions.upgrade_guaranteed";
    case RuneAction::UNEQUIP:
        return "runes.actions.unequip";
    case RuneAction::DESTROY:
        return "runes.actions.destroy";
    }
    return {};
}

bool RuneActions::isPossible(RuneAction action, const data::SelectedRuneData& rune) {
    const auto next = ItemsUtils::getNextRuneLevel(*rune.itemData);
    switch (action) {
    case RuneAction::UPGRADE:
        return next != nullptr;
    case RuneAction::UPGRADE_GUARANTEED:
        return next && !ResourcesData(next->ignore_chance_price()).isZero();
    case RuneAction::UNEQUIP:
        return rune.isEquipped() && !ResourcesData(rune.itemData->artikulDic()->rune_unequip_price()).isZero();
    case RuneAction::DESTROY:
        return true;
    }
    return false;
}

ResourcesData RuneActions::getBreakingReward(const data::ItemData& rune) {
    const auto level = ItemsUtils::findRuneLevel(rune, rune.level());
    return ResourcesData(level ? level->breaking_reward_resources() : rune.artikulDic()->rune_breaking_resources());
}

} // namespace game::screens
