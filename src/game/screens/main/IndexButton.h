#pragma once

#include "game/ui/buttons/ButtonIndicator.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::screens {

/// An entrance on the main screen: a picture with a caption and a badge.
class IndexButton : public toolkit::ButtonComponent {
public:
    ui::ButtonIndicator& indicator() { return *_indicator; }

protected:
    IndexButton(std::string textureKey, std::string labelKey)
        : _textureKey(std::move(textureKey)), _labelKey(std::move(labelKey)) {}
    void createChildren() override;

private:
    std::string _textureKey;
    std::string _labelKey;
    std::shared_ptr<ui::ButtonIndicator> _indicator;
};

} // namespace game::screens
