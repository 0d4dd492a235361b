#pragma once

#include "display/Circle.h"
#include "display/Container.h"
#include "display/Image.h"
#include "display/TouchEvent.h"
#include "display/VectorTextField.h"

namespace console {

/// A round button in the corner, and behind it what reports say of session and device.
class InfoView : public display::Container {
public:
    void adjustSize(double stageWidth, double stageHeight);
    void hide();

protected:
    void initInstance() override;

private:
    void handleButton(display::TouchEvent& event);
    void show();

    std::shared_ptr<display::Quad> _background;
    std::shared_ptr<display::VectorTextField> _text;
    std::shared_ptr<display::Circle> _button;
    double _stageWidth = 0;
};

} // namespace console
