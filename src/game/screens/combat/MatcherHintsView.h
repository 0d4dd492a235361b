#pragma once

#include "game/combat/model/CombatMessageData.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::screens {

/// Something to read while one waits. A tap shows the next.
class MatcherHintsView : public toolkit::ButtonComponent {
public:
    static constexpr double WIDTH = 700;

    /// Asks the server for them and shows the first.
    void requestHints();

protected:
    MatcherHintsView() = default;
    void createChildren() override;
    void handleTriggered() override;

private:
    void showHint();

    std::vector<combat::MessageContent> _hints;
    size_t _index = 0;
    std::shared_ptr<toolkit::Group> _panel;
    std::shared_ptr<toolkit::Group> _hint;
};

} // namespace game::screens
