#pragma once

#include "game/data/ItemData.h"
#include "game/ui/rewards/CommonItemView.h"

namespace game::ui {

/// An item, and how many there are if it can be stacked. A tap shows it large; a chest shows what it holds.
class ItemView : public CommonItemView {
public:
    const std::shared_ptr<data::ItemData>& data() const { return _data; }

protected:
    explicit ItemView(std::shared_ptr<data::ItemData> data);
    void createChildren() override;

private:
    std::shared_ptr<data::ItemData> _data;
};

} // namespace game::ui
