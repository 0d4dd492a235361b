#pragma once

#include "game/core/ResourcesData.h"
#include "game/ui/windows/FramedWindow.h"

#include <array>
#include <string>

namespace game::screens {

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
