#pragma once

#include "game/core/ResourcesData.h"
#include "game/ui/buttons/GameButton.h"
#include "game/ui/windows/FramedWindow.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// Several lines, one below the other in the middle.
inline constexpr toolkit::TextFormat LINES{ui::BitmapTextFormats::GOTHAM_MEDIUM_WHITE, 30, 0xFFFFFF, "center"};

/// A dark panel in a page or window; what is added to the column stands in its middle.
std::shared_ptr<toolkit::VerticalGroup> addDarkPanel(toolkit::Group& parent, double width, double height);

/// The key that joins another device to this account. It stays until the player has read it.
class ShowMergeKeyWindow : public ui::FramedWindow {
protected:
    explicit ShowMergeKeyWindow(std::string mergeKey) : _mergeKey(std::move(mergeKey)) { isModal = true; }
    void createChildren() override;

private:
    std::string _mergeKey;
};

/// Two progresses side by side, of which one can be kept.
class SelectGameProgressesWindow : public ui::FramedWindow {
public:
    struct Progress {
        std::string nick;
        int level = 0;
        core::ResourcesData balance;
        platform::Callback<void()> selected;
    };

protected:
    SelectGameProgressesWindow(Progress local, Progress remote) : _progresses{std::move(local), std::move(remote)} {}
    void createChildren() override;

private:
    void addProgress(toolkit::Group& row, const Progress& progress);

    std::array<Progress, 2> _progresses;
};

} // namespace game::screens
