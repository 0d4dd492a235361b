#pragma once

#include "game/ui/text/GameTextField.h"
#include "game/ui/tooltips/BaseTooltip.h"

namespace game::ui {

/// A few words. Its data is a `std::string`.
class TextTooltip : public BaseTooltip {
public:
    static constexpr int MAX_TEXT_WIDTH = 400;

    void setData(const std::any& data) override;

protected:
    TextTooltip() = default;
    void createChildren() override;

private:
    std::shared_ptr<GameTextField> _textField;
};

} // namespace game::ui
