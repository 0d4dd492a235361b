#pragma once

#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// Up to three of the offers made for the player alone, those in groups before the others.
class PersonalOptionsContainer : public toolkit::SimpleGroup {
protected:
    PersonalOptionsContainer() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void updateButtons();

    std::shared_ptr<toolkit::VerticalGroup> _column;
};

} // namespace game::screens
