#pragma once

#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/textures/TexturesManager.h"

#include <string>

namespace game::ui {

/// The base of the game's buttons: their background has a picture for each state.
class StateButton : public toolkit::ButtonComponent {
public:
    void setEnabled(bool isEnabled) override;

protected:
    struct Keys {
        std::string up;
        std::string over;
        std::string down;
        std::string disabled = {}; ///< None: it looks as always.
    };
    explicit StateButton(const Keys& keys);
    /// As most art is named: ART, ART.over and ART.down.
    explicit StateButton(const std::string& art) : StateButton(Keys{art, art + ".over", art + ".down"}) {}

    /// That of the present state.
    const toolkit::TexturePtr& stateTexture() const;
    virtual void handleStateChanged() = 0;

    void handleOver() override;
    void handleOut() override;
    void handleDown(display::Point onStage) override;
    void handleUp() override;

private:
    toolkit::TexturePtr _up;
    toolkit::TexturePtr _over;
    toolkit::TexturePtr _down;
    toolkit::TexturePtr _disabled;
};

} // namespace game::ui
