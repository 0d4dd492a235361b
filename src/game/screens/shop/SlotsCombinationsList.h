#pragma once

#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// Which symbols win what. The jackpot stands above all others.
class SlotsCombinationsList : public toolkit::SimpleGroup {
protected:
    SlotsCombinationsList() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void addJackpot(toolkit::VerticalGroup& column);
    void addCombinations(toolkit::VerticalGroup& column);
};

} // namespace game::screens
