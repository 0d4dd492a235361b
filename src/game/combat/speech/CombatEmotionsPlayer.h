#pragma once

#include "display/TouchEvent.h"
#include "game/combat/speech/CombatEmotionsList.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::combat {

/// The player's button for emotions, with the list that it opens.
class CombatEmotionsPlayer : public toolkit::SimpleGroup {
public:
    static constexpr std::string_view LIST_OPENED = "listOpened";

protected:
    explicit CombatEmotionsPlayer(CombatEmotionsList::Sent sent) : _sent(std::move(sent)) {}
    void createChildren() override;

private:
    void showList(bool isShown);
    /// Taps beside the list close it.
    void handleStageTouch(const display::TouchEvent& event);

    CombatEmotionsList::Sent _sent;
    std::shared_ptr<toolkit::ButtonComponent> _button;
    std::shared_ptr<CombatEmotionsList> _listView;
    bool _isTouchedDown = false; ///< A touch began beside the list.
};

} // namespace game::combat
