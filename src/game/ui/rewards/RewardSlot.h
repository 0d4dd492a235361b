#pragma once

#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// A framed place for one reward.
class RewardSlot : public toolkit::SimpleGroup {
public:
    static constexpr double SIZE = 110;

    using ViewPtr = std::shared_ptr<toolkit::SmartDisplayObjectContainer>;

    /// The former one is disposed. Null leaves the slot empty.
    void setItemView(const ViewPtr& view);

protected:
    explicit RewardSlot(ViewPtr view = nullptr) : _initialView(std::move(view)) {}
    void createChildren() override;
    void initInstance() override;

private:
    ViewPtr _initialView;
    std::shared_ptr<toolkit::SimpleGroup> _itemContainer;
};

} // namespace game::ui
