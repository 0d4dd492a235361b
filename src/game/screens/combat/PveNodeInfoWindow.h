#pragma once

#include "game/ui/windows/LayoutPopupContainer.h"

namespace proto::main::dictionaryData {
class PveCombat;
}

namespace game::screens {

/// What waits for the player at a place of the campaign, and the way into it.
class PveNodeInfoWindow : public ui::LayoutPopupContainer {
protected:
    using CombatPtr = std::shared_ptr<const proto::main::dictionaryData::PveCombat>;

    explicit PveNodeInfoWindow(CombatPtr pveCombat) : _pveCombat(std::move(pveCombat)) { showBg = true; }
    void createChildren() override;

private:
    void build();
    void addDescription(toolkit::Group& column);
    void addRewards(toolkit::Group& column);
    void startCombat();

    CombatPtr _pveCombat;
};

} // namespace game::screens
