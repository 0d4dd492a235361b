#pragma once

#include "display/Image.h"
#include "game/screens/user/runes/SquareSlotFace.h"
#include "game/screens/user/runes/WornSlot.h"

namespace game::screens {

/// A pet, or a free place for one. One that is still being collected fills up from below.
class PetSlot : public WornItemSlot {
public:
    /// For where there is little room.
    static constexpr double SMALL = 0.6875;

    void setSelected(bool isSelected) override { _face->setSelected(isSelected); }
    void setEquipped(bool isEquipped) { _face->setActive(isEquipped); }

protected:
    explicit PetSlot(std::string emptyIconKey, double scale = 1)
        : _emptyIconKey(std::move(emptyIconKey)), _scale(scale) {}
    void createChildren() override;
    void initInstance() override;
    void update() override;

private:
    /// How much of it has been found.
    void showProgress(double share);

    std::string _emptyIconKey;
    double _scale;
    std::shared_ptr<SquareSlotFace> _face;
    std::shared_ptr<ui::GameImage> _progress;
    std::shared_ptr<display::Quad> _progressMask;
    std::shared_ptr<ui::GameImage> _hungryMark;
};

} // namespace game::screens
