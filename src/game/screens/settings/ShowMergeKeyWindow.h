#pragma once

#include "game/ui/windows/FramedWindow.h"

#include <string>

namespace game::screens {

/// The key that joins another device to this account. No tap beside it takes it away before the player has read it.
class ShowMergeKeyWindow : public ui::FramedWindow {
protected:
    explicit ShowMergeKeyWindow(std::string mergeKey) : _mergeKey(std::move(mergeKey)) {}
    void createChildren() override;
    void updateContentRect() override { _contentRect.reset(); }

private:
    std::string _mergeKey;
};

} // namespace game::screens
