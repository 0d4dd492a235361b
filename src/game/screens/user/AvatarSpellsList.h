#pragma once

#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// The spells of an avatar that have a card. It follows the player's cards, also while another screen covers it.
class AvatarSpellsList : public toolkit::VerticalGroup {
public:
    void setSelectedCultId(int cultId);

protected:
    AvatarSpellsList() : VerticalGroup(20, toolkit::HorizontalAlign::CENTER) {}
    void initInstance() override;

private:
    void update();

    int _cultId = 0;
};

} // namespace game::screens
