#pragma once

#include "display/Container.h"
#include "display/Image.h"
#include "display/TextInputField.h"

namespace console {

/// The line at the bottom where commands are typed; the arrows bring back earlier ones.
class ConsoleInput : public display::Container {
public:
    static constexpr double HEIGHT = 22;

    void adjustSize(double stageWidth, double stageHeight);
    /// Takes the keyboard, and gives it back.
    void start();
    void stop();

protected:
    void initInstance() override;

private:
    void handleKey(platform::KeyEvent& event);
    void showCommand(const std::string& command);

    std::shared_ptr<display::Quad> _background;
    std::shared_ptr<display::VectorTextField> _indicator;
    std::shared_ptr<display::TextInputField> _field;
};

} // namespace console
