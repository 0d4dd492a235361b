#pragma once

#include "game/ui/buttons/ButtonIndicator.h"
#include "game/ui/buttons/PlainButton.h"

namespace game::screens {

/// An entrance on the main screen: a picture with a caption and a badge.
class IndexButton : public ui::PlainButton {
public:
    ui::ButtonIndicator& indicator() { return *_indicator; }

protected:
    IndexButton(std::string textureKey, std::string labelKey, std::string soundKey)
        : _textureKey(std::move(textureKey)), _labelKey(std::move(labelKey)), _soundKey(std::move(soundKey)) {}
    void createChildren() override;
    void handleOver() override;

private:
    std::string _textureKey;
    std::string _labelKey;
    std::string _soundKey; ///< Each has its own note, from the left to the right.
    std::shared_ptr<ui::ButtonIndicator> _indicator;
};

} // namespace game::screens
