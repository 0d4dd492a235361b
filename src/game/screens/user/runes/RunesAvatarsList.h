#pragma once

#include "game/screens/user/runes/AvatarsList.h"
#include "game/ui/text/GameTextField.h"

namespace game::screens {

/// All avatars with their runes. Either the player chooses among the runes, or among the avatars: then each row is a
/// button, and stays as it is until that is over.
class RunesAvatarsList : public AvatarsList {
public:
    void setSelectingAvatar(bool isSelecting);

protected:
    RunesAvatarsList() : AvatarsList(832) {}
    void createChildren() override;
    void initInstance() override;
    std::shared_ptr<AvatarRow> createRow(int cultId) const override;

private:
    void handleRunesChanged();

    bool _isSelectingAvatar = false;
    std::shared_ptr<ui::GameTextField> _title;
};

} // namespace game::screens
