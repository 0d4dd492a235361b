#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/buttons/ContentMarks.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// The badge in a button's corner: a lock while what lies behind is locked, else a mark while there is something new.
class ButtonIndicator : public toolkit::SimpleGroup {
public:
    void setContentLockId(int lockId) { _marks->setContentLockId(lockId); }
    void addChangesIndicator(core::ManagerChangesIndicator& indicator) { _marks->addChangesIndicator(indicator); }

protected:
    ButtonIndicator() = default;
    void initInstance() override;

private:
    void update();

    std::shared_ptr<GameImage> _image;
    std::shared_ptr<ContentMarks> _marks;
};

} // namespace game::ui
