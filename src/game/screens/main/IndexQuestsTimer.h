#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// All quests are done: how long it is until there are others.
class IndexQuestsTimer : public toolkit::VerticalGroup {
public:
    void startCountdown();
    void stopCountdown();

protected:
    IndexQuestsTimer() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void showTime();

    std::shared_ptr<ui::GameTextField> _timerText;
};

} // namespace game::screens
