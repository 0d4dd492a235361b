#pragma once

#include "game/screens/BaseScreen.h"

namespace game::screens {

class IndexQuestsList;
class TimerChestsContainer;

/// The home of the player, from which everything else is reached. It lies at the bottom of all screens.
class MainScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::MAIN;

    void prepareForShow() override;
    void hide(platform::Callback<void()> callback) override;
    /// There is nothing behind it, whatever the header still shows of the screen before.
    bool handleBackButton() override { return false; }
    bool admits(navigation::PopupWindowTypes /*type*/) const override { return true; }

protected:
    MainScreen();
    void createChildren() override;
    void completeShow() override;

private:
    std::shared_ptr<TimerChestsContainer> _timerChests;
    std::shared_ptr<IndexQuestsList> _quests;
};

} // namespace game::screens
