#pragma once

#include "game/screens/main/IndexButton.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

/// News, medals, tournament, rating, mini-ratings.
class IndexButtonsRow : public toolkit::HorizontalGroup {
protected:
    IndexButtonsRow() = default;
    void initInstance() override;

private:
    std::shared_ptr<IndexButton> addButton(
        const char* name, const char* labelKey, const char* soundKey, int contentLockId, const char* screen);
};

} // namespace game::screens
