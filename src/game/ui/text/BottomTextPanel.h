#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

/// A few words to the player in a frame at the bottom of a screen, as wide as there is room.
class BottomTextPanel : public toolkit::SimpleGroup {
public:
    void setTextKey(const std::string& key) { _text->setTextKey(key); }
    void setText(const std::string& text) { _text->setText(text); }
    void setTextProvider(GameTextField::TextProvider provider) { _text->setTextProvider(std::move(provider)); }
    /// What comes below the words: a progress, a price.
    toolkit::VerticalGroup& contentGroup() { return *_contentGroup; }

protected:
    explicit BottomTextPanel(std::string textKey = {}) : _textKey(std::move(textKey)) {}
    void createChildren() override;
    void initInstance() override;

private:
    std::string _textKey;
    std::shared_ptr<toolkit::VerticalGroup> _contentGroup;
    std::shared_ptr<GameTextField> _text;
};

} // namespace game::ui
