#pragma once

#include "game/screens/user/runes/RuneActionView.h"
#include "game/screens/user/runes/RuneActionsBottomPanel.h"

namespace game::screens {

/// What can be done with a rune. What is chosen the panel tells more of, and does.
class RuneActionsList : public toolkit::SimpleGroup {
public:
    /// From the beginning: what one would most likely do is chosen.
    void setSelectedRuneData(const data::SelectedRuneData& rune);
    /// The same rune has changed: what was chosen stays, as long as it can be done.
    void updateRune(const data::SelectedRuneData& rune);

protected:
    explicit RuneActionsList(std::shared_ptr<RuneActionsBottomPanel> bottomPanel)
        : _bottomPanel(std::move(bottomPanel)) {}
    void createChildren() override;
    void initInstance() override;

private:
    void choose(const std::shared_ptr<RuneActionView>& view);

    std::shared_ptr<RuneActionsBottomPanel> _bottomPanel;
    data::SelectedRuneData _rune;
    std::vector<std::shared_ptr<RuneActionView>> _views;
    std::shared_ptr<RuneActionView> _chosen;
};

} // namespace game::screens
