#pragma once

#include "game/screens/user/SmallAvatarButton.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

/// All avatars in a row. One of those that can be played is selected; a tap on any other tells what it lacks.
class UserAvatarsList : public toolkit::SimpleGroup {
public:
    /// With the cult's id.
    static constexpr std::string_view AVATAR_SELECTED_EVENT = "avatarSelectedEvent";

protected:
    UserAvatarsList() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void handleTriggered(platform::Event& event);

    std::shared_ptr<SmallAvatarButton> _selected;
};

} // namespace game::screens
