#pragma once

#include "game/data/ItemData.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/PlainButton.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// One of the player's chests, ready to be opened.
class IndexChestButton : public ui::PlainButton {
public:
    using ChestPtr = std::shared_ptr<data::ItemData>;

    /// The former one slides away first.
    void setChest(const ChestPtr& chest);

protected:
    IndexChestButton() = default;
    void createChildren() override;
    void handleTriggered() override;

private:
    void showNextChest();

    ChestPtr _chest;
    ChestPtr _nextChest;
    std::shared_ptr<toolkit::SimpleGroup> _pictureBox; ///< Moves; the picture in it has the size of its place.
    std::shared_ptr<ui::RecordImage> _picture;
};

} // namespace game::screens
