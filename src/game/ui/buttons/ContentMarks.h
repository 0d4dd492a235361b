#pragma once

#include "game/core/GameManager.h"

#include <vector>

namespace game::ui {

/// What a button tells of the content behind it: that it is still closed to the player, and that there is something
/// new.
class ContentMarks : public platform::Object {
public:
    /// Called when one of the answers may have changed.
    void setHandler(platform::Callback<void()> changed) { _changed = std::move(changed); }

    int contentLockId() const { return _contentLockId; }
    /// 0: it is never locked.
    void setContentLockId(int lockId);
    /// The same one counts once.
    void addChangesIndicator(core::ManagerChangesIndicator& indicator);

    bool isLocked() const;
    bool haveChanges() const;

protected:
    ContentMarks() = default;

private:
    platform::Callback<void()> _changed;
    int _contentLockId = 0;
    std::vector<core::ManagerChangesIndicator*> _changesIndicators; ///< They live as long as the program.
};

} // namespace game::ui
