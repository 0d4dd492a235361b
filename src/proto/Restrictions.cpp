#include "proto/Restrictions.h"

#include "proto/common.pb.h"

namespace proto {

bool Restrictions::isSatisfied(const common::Restriction& restriction, int triggerValue) {
    return (!restriction.has_lower_bound() || triggerValue >= restriction.lower_bound()) &&
           (!restriction.has_upper_bound() || triggerValue <= restriction.upper_bound());
}

} // namespace proto
