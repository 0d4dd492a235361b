#include "launcher/preloader/PreloaderView.h"

#include "corelib/StringUtil.h"
#include "display/Image.h"
#include "display/Stage.h"
#include "display/TouchEvent.h"
#include "display/VectorFont.h"
#include "launcher/locales/LocalesManager.h"
#include "platform/Files.h"
#include "platform/Guard.h"

#include <algorithm>
#include <cmath>

namespace launcher {

using corelib::StringUtil;
using display::VectorTextField;
using display::VectorTextFormat;

namespace {

constexpr double TEXT_WIDTH = 1400;
constexpr double TEXT_INFO_Y = 355;
constexpr double TEXT_WARN_Y = 305;
constexpr double BUTTON_Y = 398;
constexpr double BUTTON_LABEL_Y = 27;
constexpr double MAINTENANCE_Y = 440;

constexpr int PROGRESS_STEP_MS = 700;
constexpr int MOST_PROGRESS_DOTS = 10;

const VectorTextFormat INFO{
    .font = PreloaderView::FONT, .size = 32, .color = 0x85DBFF, .align = "center", .leading = 3};
const VectorTextFormat MAINTENANCE{
    .font = PreloaderView::FONT, .size = 50, .color = 0xF0E349, .align = "center", .leading = 3};
const VectorTextFormat BUTTON_LABEL{
    .font = PreloaderView::FONT, .size = 50, .color = 0xFFFFFF, .align = "center", .leading = 3};

std::string localeText(std::string_view key) {
    return LocalesManager::getInstance().getValue(key);
}

} // namespace

void PreloaderView::initInstance() {
    _bitmapsManager = platform::create<PreloaderBitmapsManager>();
    _bitmapsManager->preloadAll({this, &PreloaderView::loadFont});
}

void PreloaderView::loadFont() {
    _fontLoading = platform::Files::readLater(
        platform::FileRoot::APPLICATION, FONT_FILE, whileAlive([this](std::optional<std::string>& file) {
            if (file) // Without it the system's own font does.
                platform::Guard::run([&] { display::VectorFont::registerFont(FONT, std::move(*file)); });
            showLoaded();
        }));
}

void PreloaderView::showLoaded() {
    if (const auto background = _bitmapsManager->getPreloadedBitmap(PreloaderBitmapsManager::BG)) {
        _background = platform::create<display::Image>(background);
        addChildAt(_background, 0);
    }
    std::exchange(_shownCompleteCallback, {})();
}

void PreloaderView::prerender() {
    const auto* stage = this->stage();
    setScale(std::min(stage->width() / CONTENT_WIDTH, stage->height() / CONTENT_HEIGHT));
    setPosition(std::floor(stage->width() / 2), std::floor(stage->height() / 2));
    if (!_background)
        return;
    // At its own size, unless that would end before the edge of a very long screen. Our own middle is a whole pixel.
    const auto& texture = *_background->texture();
    const double width = (stage->width() + 1) / scaleX(), height = (stage->height() + 1) / scaleY();
    _background->setScale(std::max({1.0, width / texture.width(), height / texture.height()}));
    _background->setPosition(-_background->width() / 2, -_background->height() / 2);
}

std::shared_ptr<VectorTextField> PreloaderView::addTextField(double y, const VectorTextFormat& format) {
    const auto field = add<VectorTextField>(TEXT_WIDTH, 0.0);
    field->setFormat(format);
    field->setMultiline(true);
    field->setWordWrap(true);
    field->setAutoSize("center");
    field->setPosition(-TEXT_WIDTH / 2, y);
    field->setTouchable(false);
    return field;
}

// --- The text ---

void PreloaderView::showText(const std::string& text) {
    if (!_text)
        _text = addTextField(TEXT_INFO_Y, INFO);
    _text->setY(TEXT_INFO_Y);
    _text->setText(StringUtil::removeNotValidEOL(text));
}

void PreloaderView::hideText() {
    hideMaintenance();
    if (_text)
        _text->removeFromParent(true);
    _text.reset();
}

void PreloaderView::showError(const std::string& text, bool isItServerMaintenance) {
    hideMaintenance();
    stopProgressTimer();
    showText(text);
    _text->setY(TEXT_WARN_Y);
    if (isItServerMaintenance) {
        _serverStartupInfo = platform::create<ServerStartupInfo>();
        _serverStartupInfo->requestTimeToStartup({this, &PreloaderView::showHoursToStartup});
    }
}

void PreloaderView::showHoursToStartup(int hours) {
    _maintenanceText = addTextField(MAINTENANCE_Y, MAINTENANCE);
    const std::string word = StringUtil::declension(hours, localeText("hours_declension"));
    _maintenanceText->setText(StringUtil::removeNotValidEOL(
        StringUtil::replacer(localeText("server_startup_hours"), {{"hours", std::to_string(hours) + " " + word}})));
}

void PreloaderView::hideMaintenance() {
    if (_serverStartupInfo)
        _serverStartupInfo->dispose();
    _serverStartupInfo.reset();
    if (_maintenanceText)
        _maintenanceText->removeFromParent(true);
    _maintenanceText.reset();
}

void PreloaderView::showProgressIndicator() {
    hideMaintenance();
    _progressTicks = 0;
    _progressTimer.startRepeating(PROGRESS_STEP_MS, whileAlive([this] {
        ++_progressTicks;
        showDots();
    }));
    showDots();
}

void PreloaderView::showDots() {
    std::string text = localeText("initialization") + "\n.";
    for (int i = 0; i < _progressTicks % MOST_PROGRESS_DOTS; ++i)
        text += " .";
    showText(text);
}

// --- The button ---

void PreloaderView::showButton(const std::string& label, platform::Callback<void()> click) {
    _clickCallback = std::move(click);
    _button = add<display::Sprite>();
    _button->addEventListener(display::TouchEvent::TOUCH, {this, &PreloaderView::handleButtonTouch});

    double width = 0;
    if (const auto picture = _bitmapsManager->getPreloadedBitmap(PreloaderBitmapsManager::BUTTON)) {
        _button->add<display::Image>(picture);
        width = picture->width();
    }
    const auto text = _button->add<VectorTextField>();
    text->setFormat(BUTTON_LABEL);
    text->setShadow(VectorTextField::Shadow{});
    text->setAutoSize("left");
    text->setText(label);
    text->setPosition((width - text->width()) / 2, BUTTON_LABEL_Y);
    _button->setPosition(-width / 2, BUTTON_Y);
}

void PreloaderView::handleButtonTouch(display::TouchEvent& event) {
    const auto& touch = event.touch();
    if (touch.phase != display::TouchPhase::ENDED || !_button->hitTest(touch.positionIn(*_button), true))
        return;
    std::exchange(_button, {})->removeFromParent(true);
    std::exchange(_clickCallback, {})();
}

void PreloaderView::destroy() {
    _fontLoading.reset();
    _progressTimer.stop();
    hideText();
    _bitmapsManager->dispose();
    Container::destroy();
}

} // namespace launcher
