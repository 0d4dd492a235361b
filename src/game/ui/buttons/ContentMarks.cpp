#include "game/ui/buttons/ContentMarks.h"

#include "game/managers/ContentLockManager.h"

#include <algorithm>

namespace game::ui {

using core::ManagerChangesIndicator;
using managers::ContentLockManager;

void ContentMarks::setContentLockId(int lockId) {
    _contentLockId = lockId;
    ContentLockManager::getInstance().addEventListener(
        ContentLockManager::CONTENT_LOCKS_CHANGED, {this, [this] { _changed(); }});
    _changed();
}

void ContentMarks::addChangesIndicator(ManagerChangesIndicator& indicator) {
    if (std::ranges::find(_changesIndicators, &indicator) != _changesIndicators.end())
        return;
    _changesIndicators.push_back(&indicator);
    indicator.addEventListener(ManagerChangesIndicator::CHANGED, {this, [this] { _changed(); }});
    _changed();
}

bool ContentMarks::isLocked() const {
    return _contentLockId != 0 && ContentLockManager::getInstance().isLocked(_contentLockId);
}

bool ContentMarks::haveChanges() const {
    return std::ranges::any_of(_changesIndicators, &ManagerChangesIndicator::haveChanges);
}

} // namespace game::ui
