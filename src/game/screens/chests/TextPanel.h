#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// A few words to the player in a frame, as wide as there is room.
class TextPanel : public toolkit::SimpleGroup {
public:
    const std::shared_ptr<ui::GameTextField>& text() const { return _text; }

protected:
    explicit TextPanel(std::string textKey = {}) : _textKey(std::move(textKey)) {}
    void createChildren() override;
    void initInstance() override;

private:
    std::string _textKey;
    std::shared_ptr<ui::GameTextField> _text;
};

} // namespace game::screens
