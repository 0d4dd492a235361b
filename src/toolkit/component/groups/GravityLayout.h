#pragma once

#include "toolkit/component/groups/BaseLayout.h"

namespace toolkit {

/// Children lie on top of each other, each where its gravity puts it; those without gravity stay where they are.
class GravityLayout : public BaseLayout {
public:
    void calculateWrapSizes(const Group& group) override;
    void updateChildrenPositions(Group& group) override;
};

} // namespace toolkit
