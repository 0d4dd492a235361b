#pragma once

#include "toolkit/component/groups/GravityLayout.h"

namespace toolkit {

/// Children lie on top of each other, each where its gravity or the layout's alignment puts it.
class SimpleLayout : public GravityLayout {
public:
    void updateChildrenPositions(Group& group) override;
};

} // namespace toolkit
