#pragma once

#include "game/screens/user/runes/AvatarsList.h"

namespace proto::main::dictionaryData {
class Avatar;
}

namespace game::screens {

/// All avatars with their looks.
class SkinsAvatarsList : public AvatarsList {
public:
    /// Its avatar shines also when it has more looks than can be shown.
    void setSelectedSkin(const proto::main::dictionaryData::Avatar& skin);

protected:
    SkinsAvatarsList() : AvatarsList(934) {}
    void initInstance() override;
    std::shared_ptr<AvatarRow> createRow(int cultId) const override;
};

} // namespace game::screens
