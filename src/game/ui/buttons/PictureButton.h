#pragma once

#include "game/ui/GameImage.h"
#include "toolkit/buttons/SimpleButton.h"

namespace game::ui {

/// A button that is nothing but its pictures: KEY, KEY.over and KEY.down.
class PictureButton : public toolkit::SimpleButton {
protected:
    explicit PictureButton(const std::string& key)
        : SimpleButton(textureOf(key), textureOf(key + ".down")), _over(textureOf(key + ".over")) {}
    void initInstance() override {
        SimpleButton::initInstance();
        setOverState(_over);
    }

private:
    toolkit::TexturePtr _over;
};

} // namespace game::ui
