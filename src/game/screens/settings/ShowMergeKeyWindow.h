#pragma once

#include "game/ui/windows/FramedWindow.h"

#include <string>

namespace game::screens {

/// The key that joins another device to this account. It stays until the player has read it.
class ShowMergeKeyWindow : public ui::FramedWindow {
protected:
    explicit ShowMergeKeyWindow(std::string mergeKey) : _mergeKey(std::move(mergeKey)) { isModal = true; }
    void createChildren() override;

private:
    std::string _mergeKey;
};

} // namespace game::screens
