#pragma once

#include "game/data/SelectedRuneData.h"
#include "game/screens/user/runes/RuneSkillView.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "game/ui/progress/RadialImageProgressBar.h"

#include <vector>

namespace game::screens {

/// A rune, large: what it is called, how far it has grown, what it gives. One that nobody wears can be put on.
class RuneInfoView : public toolkit::SimpleGroup {
public:
    static constexpr std::string_view EQUIP_BUTTON_PRESSED_EVENT = "equipButtonPressed";

    /// The same rune grows before the player's eyes.
    void setSelectedRuneData(const data::SelectedRuneData& rune);
    void setEquipButtonVisible(bool isVisible);

protected:
    RuneInfoView() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void addMedallion(toolkit::Group& place);
    void addSkills(toolkit::Group& place);
    void updateEquipButton();

    data::SelectedRuneData _rune;
    bool _isEquipButtonVisible = true;
    std::shared_ptr<ui::GameTextField> _name;
    std::shared_ptr<ui::GameTextField> _level;
    std::shared_ptr<ui::RadialImageProgressBar> _levelRing;
    std::shared_ptr<ui::RecordImage> _picture;
    std::shared_ptr<ui::RecordImage> _quality;
    std::shared_ptr<ui::RecordImage> _type;
    std::vector<std::shared_ptr<RuneSkillView>> _skills;
    std::shared_ptr<ui::SmallGreenTextButton> _equipButton;
};

} // namespace game::screens
