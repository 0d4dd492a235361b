#include "game/ui/report/EmailInput.h"

#include "game/dictionary/Texts.h"
#include "toolkit/textures/TexturesManager.h"

#include <regex>

namespace game::ui {

namespace {

constexpr uint32_t WARNING_COLOR = 0xE73857;
constexpr double ICON_SIZE = 20;

} // namespace

EmailInput::EmailInput()
    : ReportInput(
          ReportStyle::FIELD_WIDTH, ReportStyle::FIELD_HEIGHT, getText("bug_report.enter_email"), LONGEST_ADDRESS) {}

void EmailInput::initInstance() {
    ReportInput::initInstance();
    _checkIcon = add<display::Image>(toolkit::TexturesManager::getInstance().getEmpty());
    _checkIcon->setPosition(boxWidth - ICON_SIZE - 8, (boxHeight - ICON_SIZE) / 2);
    _checkIcon->setTouchable(false);
    _checkIcon->setVisible(false);
    _status = ReportStyle::addText(*this, "", 14, boxWidth, "center");
    _status->setColor(WARNING_COLOR);
    _status->setY(boxHeight);
}

bool EmailInput::isValid() const {
    static const std::regex ADDRESS(R"([A-Za-z0-9.+_-]+@[A-Za-z0-9.+_-]+\.[A-Za-z]{2,4})");
    return std::regex_search(text(), ADDRESS);
}

void EmailInput::handleLeft() {
    _status->setText(text().empty() ? getText("bug_report.empty_email")
                     : isValid()    ? ""
                                    : getText("bug_report.wrong_email"));
    const auto icon = toolkit::TexturesManager::getInstance().getTextureFromEmbeds(
        isValid() ? "icons/20x20/check_ok.png" : "icons/20x20/check_not_ok.png");
    _checkIcon->setVisible(icon != nullptr);
    if (icon)
        _checkIcon->setTexture(icon);
}

} // namespace game::ui
