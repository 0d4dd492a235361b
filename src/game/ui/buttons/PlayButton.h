#pragma once

#include "game/ui/buttons/BarButton.h"

namespace game::ui {

/// The large button that leads into combat. Its caption is a picture, one for each language.
class PlayButton : public BarButton {
protected:
    explicit PlayButton(const std::string& art = "play_button")
        : BarButton(art, 484, 12, 12), _captionKey(art + ".text") {}
    void createChildren() override;

private:
    std::string _captionKey;
};

/// Takes its place until the player may meet others.
class TutorialButton : public PlayButton {
protected:
    TutorialButton() : PlayButton("tutorial_button") {}
};

} // namespace game::ui
