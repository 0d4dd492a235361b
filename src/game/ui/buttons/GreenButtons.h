#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/buttons/StateButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/ScaleImage.h"

namespace game::ui {

/// A round button with an icon.
class GreenButton : public StateButton {
public:
    void setIconTextureKey(const std::string& key) { _iconImage->setTextureKey(key); }
    /// Its background alone is drawn smaller.
    void setSmall(bool isSmall) { _bg->setScale(isSmall ? 0.8 : 1); }

protected:
    GreenButton();
    void createChildren() override;
    void handleStateChanged() override { _bg->setTexture(stateTexture()); }

private:
    std::shared_ptr<toolkit::SmartImage> _bg;
    std::shared_ptr<GameImage> _iconImage;
};

/// The base of buttons on a bar of a certain width, whose rim lies outside the button's box.
class BarButton : public StateButton {
public:
    void addContentObject(std::shared_ptr<display::DisplayObject> child) { _contentGroup->addChild(std::move(child)); }

protected:
    BarButton(const Keys& keys, double width, double rimAcross, double rimDown)
        : StateButton(keys), _width(width), _rimAcross(rimAcross), _rimDown(rimDown) {}
    void createChildren() override;
    void handleStateChanged() override { _bg->setTexture(stateTexture()); }

    std::shared_ptr<toolkit::SimpleGroup> _contentGroup;

private:
    double _width;
    double _rimAcross;
    double _rimDown;
    std::shared_ptr<toolkit::HScale3Bar> _bg;
};

class SmallGreenButton : public BarButton {
protected:
    SmallGreenButton()
        : BarButton({"small_green_button", "small_green_button.over", "small_green_button.down"}, 300, 12, 10) {}
};

class SmallGreenTextButton : public SmallGreenButton {
public:
    void setTextKey(const std::string& key) { _textField->setTextKey(key); }

protected:
    SmallGreenTextButton() = default;
    void createChildren() override;

private:
    std::shared_ptr<GameTextField> _textField;
};

class BigGreenButton : public BarButton {
protected:
    explicit BigGreenButton(double width = 484)
        : BarButton({"big_green_button", "big_green_button.over", "big_green_button.down"}, width, 12, 12) {}
};

/// Has a label of its own, and pales when it can't be used.
class BlueGemButton : public StateButton {
public:
    void setText(const std::string& text) { _textField->setText(text); }
    void setTextKey(const std::string& key) { _textField->setTextKey(key); }
    void addContentObject(std::shared_ptr<display::DisplayObject> child) { _contentGroup->addChild(std::move(child)); }
    void setEnabled(bool isEnabled) override;

protected:
    BlueGemButton() : StateButton({"blue_button", "blue_button.over", "blue_button.down"}) {}
    void createChildren() override;
    void handleStateChanged() override { _bg->setTexture(stateTexture()); }

private:
    std::shared_ptr<toolkit::SmartImage> _bg;
    std::shared_ptr<toolkit::SimpleGroup> _contentGroup;
    std::shared_ptr<GameTextField> _textField;
};

/// Closes a window or a hint.
class CloseButton : public StateButton {
protected:
    CloseButton()
        : CloseButton(
              Keys{"buttons.cloud_close.upstate", "buttons.cloud_close.mouseover", "buttons.cloud_close.pressed"}) {}
    explicit CloseButton(const Keys& keys) : StateButton(keys) {}
    void createChildren() override;
    void handleStateChanged() override { _bg->setTexture(stateTexture()); }

private:
    std::shared_ptr<toolkit::SmartImage> _bg;
};

class GemCloseButton : public CloseButton {
protected:
    GemCloseButton() : CloseButton({"gem_close_button", "gem_close_button.over", "gem_close_button.down"}) {}
};

} // namespace game::ui
