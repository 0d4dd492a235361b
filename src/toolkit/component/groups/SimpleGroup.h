#pragma once

#include "toolkit/component/groups/Group.h"
#include "toolkit/component/groups/SimpleLayout.h"

namespace toolkit {

/// Children on top of each other, each where its gravity or the alignment of the group puts it.
class SimpleGroup : public Group {
protected:
    SimpleGroup() : Group(std::make_unique<SimpleLayout>()) {}
};

} // namespace toolkit
