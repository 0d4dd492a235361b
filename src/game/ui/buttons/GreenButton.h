#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/buttons/StateButton.h"

namespace game::ui {

/// A round button with an icon.
class GreenButton : public StateButton {
public:
    void setIconTextureKey(const std::string& key) { _iconImage->setTextureKey(key); }
    /// Its background alone is drawn smaller.
    void setSmall(bool isSmall) { _bg->setScale(isSmall ? 0.8 : 1); }

protected:
    GreenButton() : StateButton("green_button") {}
    void createChildren() override;
    void handleStateChanged() override { _bg->setTexture(stateTexture()); }

private:
    std::shared_ptr<toolkit::SmartImage> _bg;
    std::shared_ptr<GameImage> _iconImage;
};

} // namespace game::ui
