#pragma once

#include "game/animation/AnimationContainer.h"
#include "game/data/ItemData.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// A pet as it goes along: its figure, its name, and how it helps.
class PetInfoView : public toolkit::SimpleGroup {
public:
    void setItemData(const data::ItemData& pet);

protected:
    PetInfoView() = default;
    void createChildren() override;
    void initInstance() override;

private:
    std::shared_ptr<animation::AnimationContainer> _figure;
    std::string _figureLink;
    std::shared_ptr<ui::GameTextField> _name;
    std::shared_ptr<ui::GameTextField> _description;
};

} // namespace game::screens
