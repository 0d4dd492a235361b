#pragma once

#include "display/FrameClock.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/user/runes/RuneActionsList.h"
#include "game/screens/user/runes/RuneInfoView.h"
#include "game/screens/user/runes/RuneSpellsView.h"
#include "game/screens/user/runes/RunesAvatarsList.h"
#include "game/screens/user/runes/UserRunesList.h"
#include "game/screens/user/runes/WearScreen.h"

namespace game::screens {

/// One rune after the other: the player looks at them, gives them to his avatars, or makes them stronger.
class RunesScreen : public WearScreen {
public:
    static constexpr const char* NAME = ScreenNames::RUNES;

    /// With a rune to look at (`RunesScreenParams`), or with none: then it is any that the player has.
    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    /// First out of what the player is doing.
    bool handleBackButton() override;

protected:
    RunesScreen();
    void createChildren() override;
    void initInstance() override;

private:
    enum class Mode { BROWSING, EQUIPPING, ACTING };
    using View = std::shared_ptr<toolkit::SmartDisplayObjectContainer>;

    void addFoot();
    View sideOf(Mode mode) const;
    View footOf(Mode mode) const;
    void setMode(Mode mode);
    void completeSwitch();

    void select(const data::SelectedRuneData& rune);
    void chooseAvatar(int cultId);
    void equip();
    void handleNewItem(platform::Event& event);
    void handleItemRemoved(platform::Event& event);

    data::SelectedRuneData _rune;
    Mode _mode = Mode::BROWSING;
    int _chosenCultId = 0;  ///< Who shall get the rune.
    bool _isMoving = false; ///< It has not left its old place yet.
    display::Scheduled _switching;

    std::shared_ptr<RuneInfoView> _info;
    std::shared_ptr<RuneSpellsView> _spells;
    std::shared_ptr<RunesAvatarsList> _avatars;
    std::shared_ptr<RuneActionsList> _actions;
    std::shared_ptr<toolkit::HorizontalGroup> _runesPanel;
    std::shared_ptr<UserRunesList> _runes;
    std::shared_ptr<toolkit::HorizontalGroup> _equipPanel;
    std::shared_ptr<RuneActionsBottomPanel> _actionsPanel;
};

} // namespace game::screens
