#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// The bar with a tooltip's title. As wide as the column in which it stands.
class TooltipTitle : public toolkit::SimpleGroup {
public:
    void setText(const std::string& text) { _textField->setText(text); }
    void setTextKey(const std::string& key) { _textField->setTextKey(key); }

protected:
    TooltipTitle() = default;
    void initInstance() override;
    void createChildren() override;

private:
    std::shared_ptr<GameTextField> _textField;
};

} // namespace game::ui
