#pragma once

#include "game/screens/BaseScreen.h"
#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"

namespace game::screens {

/// What is said before a combat of the campaign, line by line. The combat follows, and its beginning closes the screen.
class PveDialogueScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::PVE_DIALOGUE;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    toolkit::TexturePtr bgTexture() const override;

protected:
    PveDialogueScreen();
    void createChildren() override;

private:
    void addTalk();
    void addButtons();
    void showLine();
    void goOn();
    void finish();
    void handleCombatState();

    int _combatId = 0;
    size_t _line = 0;
    std::vector<std::shared_ptr<ui::RecordImage>> _speakers; ///< One for each line; hidden when nobody is seen.
    std::shared_ptr<toolkit::SimpleGroup> _speakersArea;
    std::shared_ptr<ui::GameTextField> _text;
    bool _isFinished = false; ///< The combat has been asked for.
};

} // namespace game::screens
