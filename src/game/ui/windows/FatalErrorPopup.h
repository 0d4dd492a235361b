#pragma once

#include "game/ui/text/GameTextField.h"
#include "game/ui/windows/GamePopupContainer.h"

namespace game::ui {

/// One pulsing line over everything, which the player can't close. The game shows it while it can't go on.
class FatalErrorPopup : public GamePopupContainer {
public:
    static void show(const std::string& text);
    static void hide();

protected:
    FatalErrorPopup();
    void initInstance() override;
    void handleShown(display::DisplayObject* background) override;
    void destroy() override;

private:
    void setText(const std::string& text);

    std::shared_ptr<GameTextField> _tf;
    core::InputLock _waiting;
};

} // namespace game::ui
