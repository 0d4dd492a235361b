#include "game/ui/report/BugReportWindow.h"

#include "corelib/Logger.h"
#include "display/BitmapScale.h"
#include "display/Display.h"
#include "display/FrameClock.h"
#include "game/animation/AnimationManager.h"
#include "game/audio/SoundsManager.h"
#include "game/core/Core.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/UserManager.h"
#include "services/KayakoController.h"
#include "toolkit/textures/TexturesManager.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

#include <nlohmann/json.hpp>

namespace game::ui {

using corelib::Logger;
using display::Display;
using display::TouchEvent;
using services::KayakoController;
using toolkit::StageSizeProcessor;
using toolkit::TexturesManager;

namespace {

constexpr double SCALE = 1.5;
constexpr double WIDTH = 500;
constexpr double HEIGHT = 470;
constexpr double FORM_WIDTH = 442;
constexpr double FORM_X = (WIDTH - FORM_WIDTH) / 2 - 5;
constexpr double SUBMIT_Y = 406;
constexpr int MAX_MESSAGE_LENGTH = 300;
constexpr int STATUS_MILLISECONDS = 2000;
/// The tap that closes the window ends above the game, too.
constexpr double SECONDS_BEFORE_TOUCHES = 0.5;

} // namespace

void BugReportWindow::initInstance() {
    Container::initInstance();
    _inputLock = core::Core::game().inputLocks().lock(false, true);
    addEventListener(TouchEvent::TOUCH, [](TouchEvent& event) {
        if (event.touch().phase != display::TouchPhase::HOVER)
            Display::current()->touches().cancel(); // What the game has below is not meant.
    });
    addScreenshot();
    _backdrop = add<display::Quad>(1, 1, 0x000000);
    _backdrop->setAlpha(0.8);
    _window = add<Container>();
    _window->setScale(SCALE);
    addHeader();
    addForm();
    StageSizeProcessor::registerListener(this);
    handleStageResize(StageSizeProcessor::width(), StageSizeProcessor::height());
    KayakoController::getMessageSubjects({this, &BugReportWindow::handleSubjects},
        {this, [this] { finish("bug_report_window.desc"); }}, dic().getCurrentLangCode());
}

void BugReportWindow::handleStageResize(int width, int height) {
    _backdrop->resize(width, height);
    _window->setPosition(std::floor((width - WIDTH * SCALE) / 2), std::floor((height - HEIGHT * SCALE) / 2));
}

/// As the game was just before: a tooltip was asked for on the way here.
void BugReportWindow::addScreenshot() {
    toolkit::TooltipOrganizer::hideCurrentTooltip();
    if (auto* display = Display::current(); display->isContextValid())
        _screenshot = std::make_shared<const platform::Bitmap>(display->takePicture(false));
}

void BugReportWindow::addHeader() {
    ReportStyle::addPlate(*_window, "backgrounds/kayako/new/kayako_bg.png", WIDTH, HEIGHT);
    ReportStyle::addText(*_window, getText("bug_report.title"), 24, WIDTH, "center")->setY(22);
    if (_screenshot) {
        const auto thumbnail = _window->add<display::Image>(display::Texture::fromBitmap(*_screenshot));
        thumbnail->stretch(200, 150);
        thumbnail->setPosition((WIDTH - 200) / 2 - 5, 58);
        thumbnail->setTouchable(false);
    }
    const auto texture =
        TexturesManager::getInstance().getTextureFromEmbeds("buttons/solid/button_solid_close_cloud_upstate.png");
    const auto close = _window->add<display::Image>(
        texture ? texture : TexturesManager::getInstance().getTextureFromColor(48, 48, 0xFFC03030));
    close->setPosition(WIDTH - close->width() - 14, 14);
    close->addEventListener(TouchEvent::TOUCH, whileAlive([this, button = close.get()](TouchEvent& event) {
        if (ReportStyle::isTap(event, *button))
            this->close();
    }));
}

void BugReportWindow::addForm() {
    _email = _window->add<EmailInput>();
    _email->setPosition(FORM_X + FORM_WIDTH - ReportStyle::FIELD_WIDTH, 216);
    _message =
        _window->add<FixedLengthInputField>(MAX_MESSAGE_LENGTH, FORM_WIDTH, 130, getText("bug_report.default_text"));
    _message->setPosition(FORM_X, 272);
    _submit = _window->add<SubmitButton>();
    _submit->setPosition((WIDTH - 200) / 2, SUBMIT_Y);
    _submit->addEventListener(SubmitButton::TRIGGERED, {this, &BugReportWindow::send});
    _subjects = _window->add<BugReportPopUpMenu>(); // Its list opens over the rest.
    _subjects->setPosition(FORM_X, 216);

    _subjects->addEventListener(BugReportPopUpMenu::CHANGE, {this, &BugReportWindow::updateSubmitButton});
    _email->addEventListener(ReportInput::CHANGE, {this, &BugReportWindow::updateSubmitButton});
    _message->addEventListener(ReportInput::CHANGE, {this, &BugReportWindow::updateSubmitButton});
}

void BugReportWindow::addStatus(const std::string& textKey) {
    _submit->setVisible(false);
    if (!_status) {
        _status = ReportStyle::addText(*_window, "", 14, WIDTH - 140, "center");
        _status->setPosition(70, SUBMIT_Y + 8);
    }
    _status->setText(getText(textKey));
}

// --- The way of a report ---

void BugReportWindow::show() {
    Display::current()->overlay().addChild(std::static_pointer_cast<DisplayObject>(shared_from_this()));
    Logger::logInfo(this, "show");
}

void BugReportWindow::handleSubjects(const std::string& reply) {
    Logger::logInfo(this, reply);
    const auto types = nlohmann::ordered_json::parse(reply, nullptr, false);
    if (!types.is_object()) {
        addStatus("bug_report_window.desc");
        return;
    }
    std::vector<BugReportPopUpMenu::TicketType> list;
    for (const auto& [id, title] : types.items())
        if (title.is_string() && !title.get_ref<const std::string&>().empty())
            list.push_back({id, title.get<std::string>()});
    _subjects->setTicketTypes(std::move(list));
}

/// The support desk may list the question itself among its answers.
void BugReportWindow::updateSubmitButton() {
    const auto* type = _subjects->currentTicketType();
    _submit->setEnabled(
        type && type->title != getText("kayako.choose_theme") && _email->isValid() && !_message->text().empty());
}

void BugReportWindow::send() {
    _window->setTouchable(false);
    Display::current()->setFocus(nullptr);
    addStatus("bug_report.sending");
    for (const auto& line : TexturesManager::getInstance().statistics())
        Logger::logInfo(this, line);
    animation::AnimationManager::getInstance().logStats();
    const auto& type = *_subjects->currentTicketType();
    KayakoController::sendMessage({this, [this] { finish("bug_report.success"); }},
        {this, &BugReportWindow::handleNotSent},
        {.screenshot = _screenshot,
            .theme = type.title,
            .type = type.id,
            .email = _email->text(),
            .message = _message->text(),
            .userName = managers::UserManager::getInstance().nick(),
            .userEnvInfo = core::GameErrorsProcessor::getInstance().getEnvironmentInfo(),
            .lang = dic().getCurrentLangCode()});
}

void BugReportWindow::finish(const char* textKey) {
    addStatus(textKey);
    _statusTimer.start(STATUS_MILLISECONDS, {this, &BugReportWindow::closeByItself});
}

/// What he has written stays, so that he can try again.
void BugReportWindow::handleNotSent() {
    _window->setTouchable(true);
    addStatus("bug_report.error");
    _statusTimer.start(STATUS_MILLISECONDS, {this, [this] {
                                                 _status->setText("");
                                                 _submit->setVisible(true);
                                             }});
}

void BugReportWindow::closeByItself() {
    audio::SoundsManager::getInstance().playSoundEffect("push_button");
    close();
}

void BugReportWindow::close() {
    if (isDisposed())
        return;
    Logger::logInfo(this, "close");
    // On the clock that no end of a session purges.
    display::FrameClock::application().delayCall([lock = std::move(_inputLock)] {}, SECONDS_BEFORE_TOUCHES);
    removeFromParent(true);
}

} // namespace game::ui
