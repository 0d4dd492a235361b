#pragma once

#include "toolkit/buttons/ButtonComponent.h"
#include "toolkit/component/SmartImage.h"

namespace toolkit {

/// A button that is a picture, with another one for each state that has one.
class SimpleButton : public ButtonComponent {
public:
    double alphaWhenDisabled = 0.3;

    void setEnabled(bool isEnabled) override;
    const TexturePtr& upState() const { return _upState; }
    /// The button takes the picture's size.
    void setUpState(TexturePtr texture);
    void setDownState(TexturePtr texture);
    void setOverState(TexturePtr texture);
    void setDisabledState(TexturePtr texture);
    void setFlipHorizontally(bool isFlipped) { picture->setFlipHorizontally(isFlipped); }
    void setFlipVertically(bool isFlipped) { picture->setFlipVertically(isFlipped); }

protected:
    explicit SimpleButton(TexturePtr upState = nullptr, TexturePtr downState = nullptr);
    void createChildren() override;
    void handleSizeUpdated() override;

    void handleOver() override;
    void handleOut() override;
    void handleDown(display::Point onStage) override;
    void handleUp() override;

    std::shared_ptr<SmartImage> picture;

private:
    void show(const TexturePtr& texture);

    TexturePtr _upState;
    TexturePtr _downState;
    TexturePtr _overState;
    TexturePtr _disabledState;
};

} // namespace toolkit
