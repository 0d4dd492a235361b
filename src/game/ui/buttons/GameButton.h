#pragma once

#include "game/ui/buttons/StateButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::ui {

/// The game's usual button: as wide as what stands on it, a label and whatever else.
class GameButton : public StateButton {
public:
    /// Empty hides the label.
    void setText(const std::string& text);
    void setDicKey(const std::string& key);
    void setMinWidth(double width) { _minWidth = width, layoutChanged(); }
    void addContentObject(std::shared_ptr<display::DisplayObject> object) { _content->addChild(std::move(object)); }

    void updateWrapSize() override;

protected:
    explicit GameButton(std::string dicKey = {}, bool isBig = false);
    void createChildren() override;
    void handleStateChanged() override;

    const TextFormat& labelFormat() const;

private:
    GameTextField& label();

    std::string _dicKey;
    bool _isBig;
    double _minWidth = 54;
    std::shared_ptr<toolkit::HScale3Bar> _bg;
    std::shared_ptr<toolkit::HorizontalGroup> _content;
    std::shared_ptr<GameTextField> _textField;
};

} // namespace game::ui
