#pragma once

#include "game/core/InputLock.h"
#include "game/ui/report/BugReportPopUpMenu.h"
#include "game/ui/report/EmailInput.h"
#include "game/ui/report/FixedLengthInputField.h"
#include "game/ui/report/SubmitButton.h"
#include "platform/Timer.h"
#include "platform/formats/Picture.h"
#include "toolkit/stage/StageSizeProcessor.h"

namespace game::ui {

/// Where the player tells the support desk what is wrong. The picture of the game as he saw it goes along, and the log.
/// It stands on the overlay and works whatever the game below does.
class BugReportWindow : public display::Container, public toolkit::IStageResizeListener {
public:
    void show();
    void close();

    void handleStageResize(int width, int height) override;

protected:
    BugReportWindow() = default;
    void initInstance() override;

private:
    void addHeader();
    void addScreenshot();
    void addForm();
    void addStatus(const std::string& textKey);

    void handleSubjects(const std::string& reply);
    void updateSubmitButton();
    void send();
    void finish(const char* textKey);
    void handleNotSent();
    void closeByItself();

    std::shared_ptr<display::Quad> _backdrop;
    std::shared_ptr<display::Container> _window;
    std::shared_ptr<const platform::Bitmap> _screenshot; ///< Null while the GPU has no context.
    std::shared_ptr<BugReportPopUpMenu> _subjects;
    std::shared_ptr<EmailInput> _email;
    std::shared_ptr<FixedLengthInputField> _message;
    std::shared_ptr<SubmitButton> _submit;
    std::shared_ptr<display::VectorTextField> _status; ///< In the button's place.
    platform::Timer _statusTimer;                      ///< While it is read.
    core::InputLock _inputLock;
};

} // namespace game::ui
