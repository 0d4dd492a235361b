#pragma once

#include "game/ui/buttons/StateButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// Has a label of its own, and pales when it can't be used.
class BlueGemButton : public StateButton {
public:
    void setText(const std::string& text) { _textField->setText(text); }
    void setTextKey(const std::string& key) { _textField->setTextKey(key); }
    void addContentObject(std::shared_ptr<display::DisplayObject> child) { _contentGroup->addChild(std::move(child)); }
    void setEnabled(bool isEnabled) override;

protected:
    BlueGemButton() : StateButton("blue_button") {}
    void createChildren() override;
    void handleStateChanged() override { _bg->setTexture(stateTexture()); }

private:
    std::shared_ptr<toolkit::SmartImage> _bg;
    std::shared_ptr<toolkit::SimpleGroup> _contentGroup;
    std::shared_ptr<GameTextField> _textField;
};

} // namespace game::ui
