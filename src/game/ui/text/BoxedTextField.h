#pragma once

#include "game/ui/text/GameTextField.h"

namespace game::ui {

/// Words in a box: its lines break at the width, and when they are too many for the height, they are written smaller
/// and squeezed in the end.
class BoxedTextField : public GameTextField {
protected:
    BoxedTextField(double width, double maxHeight, const TextFormat& format)
        : GameTextField(format), _width(width), _maxHeight(maxHeight), _fullFormat(format) {}
    void initInstance() override;
    void show(const std::string& text) override;

private:
    double _width;
    double _maxHeight;
    TextFormat _fullFormat;
};

} // namespace game::ui
