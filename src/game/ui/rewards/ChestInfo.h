#pragma once

#include "game/data/ItemData.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// What is known of an item before one has it; of a chest also what it holds at least and at most.
class ChestInfo : public toolkit::SimpleGroup {
public:
    static constexpr double WIDTH = 832;

protected:
    explicit ChestInfo(std::shared_ptr<data::ItemData> item) : _item(std::move(item)) {}
    void createChildren() override;
    void initInstance() override;

private:
    std::shared_ptr<data::ItemData> _item;
};

} // namespace game::ui
