#pragma once

#include "game/data/ItemData.h"
#include "game/ui/rewards/ChestImage.h"

namespace game::screens {

/// A chest on its pedestal.
class ChestStage : public toolkit::SimpleGroup {
public:
    const std::shared_ptr<ui::ChestImage>& chest() const { return _chest; }

protected:
    explicit ChestStage(std::shared_ptr<data::ItemData> chest) : _item(std::move(chest)) {}
    void createChildren() override;
    void initInstance() override;

private:
    std::shared_ptr<data::ItemData> _item;
    std::shared_ptr<ui::ChestImage> _chest;
};

} // namespace game::screens
