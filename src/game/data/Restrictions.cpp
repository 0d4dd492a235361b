/*
 * Tests a number against two optional bounds, both inclusive; a bound that is not set does not
 * limit it.
 */
#include "game/data/Restrictions.h"

#include "proto/common.pb.h"

namespace game::data {

bool Restrictions::isSatisfied(const proto::common::Restriction& restriction, int triggerValue) {
    return (!restriction.has_lower_bound() || triggerValue >= restriction.lower_bound()) &&
           (!restriction.has_upper_bound() || triggerValue <= restriction.upper_bound());
}

} // namespace game::data
