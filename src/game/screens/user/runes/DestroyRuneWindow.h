#pragma once

#include "game/core/Waiting.h"
#include "game/data/SelectedRuneData.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "game/ui/windows/FramedWindow.h"

namespace game::screens {

/// Asks whether the rune shall really go, and shows what is left of it.
class DestroyRuneWindow : public ui::FramedWindow {
protected:
    explicit DestroyRuneWindow(data::SelectedRuneData rune) : _rune(std::move(rune)) {}
    void createChildren() override;
    void initInstance() override;
    void destroy() override;

private:
    void destroyRune();

    data::SelectedRuneData _rune;
    std::shared_ptr<ui::SmallGreenTextButton> _button;
    core::Waiting _waiting; ///< Until the rune is gone.
};

} // namespace game::screens
