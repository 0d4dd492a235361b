#include "game/managers/PersonalOptionData.h"

#include "proto/dictionary/offers.pb.h"

#include <algorithm>

namespace game::managers {

int PersonalOptionData::sortOrder() const {
    const auto option = getPaymentOption();
    return option ? option->billing_option().sort_order() : 0;
}

std::vector<PersonalOptionGroupData> PersonalOptionGroupData::findIn(const std::vector<PersonalOptionData>& options) {
    std::vector<PersonalOptionGroupData> groups;
    for (const auto& data : options) {
        const auto option = data.getPaymentOption();
        if (!option || !option->has_group_id())
            continue;
        const auto group = std::ranges::find(groups, option->group_id(), &PersonalOptionGroupData::_groupId);
        if (group == groups.end())
            groups.push_back({option->group_id(), {data}});
        else
            group->_options.push_back(data);
    }
    return groups;
}

} // namespace game::managers
