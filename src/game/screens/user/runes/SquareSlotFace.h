#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// What one sees of the place of a pet or of a look.
class SquareSlotFace : public toolkit::SimpleGroup {
public:
    static constexpr double SIZE = 160;

    /// It is worn.
    void setActive(bool isActive) { _bg->setTextureKey(isActive ? "pet.slot_bg_active" : "pet.slot_bg"); }
    void setSelected(bool isSelected) { _stroke->setVisible(isSelected); }
    void showNothing();
    void showPicture(const std::string& dicLink);

protected:
    explicit SquareSlotFace(std::string emptyIconKey) : _emptyIconKey(std::move(emptyIconKey)) {}
    void createChildren() override;
    void initInstance() override;

private:
    std::string _emptyIconKey;
    std::shared_ptr<ui::GameImage> _bg;
    std::shared_ptr<ui::GameImage> _stroke;
    std::shared_ptr<ui::GameImage> _emptyIcon;
    std::shared_ptr<ui::RecordImage> _picture;
};

} // namespace game::screens
