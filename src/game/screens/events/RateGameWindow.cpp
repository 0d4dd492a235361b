#include "game/screens/events/RateGameWindow.h"

#include "corelib/Logger.h"
#include "display/FrameClock.h"
#include "game/fonts/BitmapFonts.h"
#include "game/managers/RateGameManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "game/ui/text/GameTextInput.h"

namespace game::screens {

using managers::RateGameManager;
using managers::RateGameStatus;
using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using ui::BitmapTextFormats;
using ui::BlueGemButton;
using ui::GameTextField;
using ui::GameTextInput;

namespace {

constexpr int STARS = 5;
constexpr double STAR_SIZE = 132;
constexpr double BUTTONS_GAP = 24;
constexpr double FEEDBACK_WIDTH = 700, FEEDBACK_HEIGHT = 200;
constexpr int FEEDBACK_CHARS = 700;
constexpr double THANKS_SECONDS = 3;

const display::VectorTextFormat LETTER_FORMAT{
    .font = fonts::BitmapFonts::FONT_NAME_GOTHAM_MEDIUM, .size = 30, .color = 0x000000, .align = "left"};

} // namespace

void RateGameWindow::createChildren() {
    FramedWindow::createChildren();
    const std::string& status = RateGameManager::getInstance().status();
    if (status == RateGameStatus::STATUS_LIKE_WITH_LATER_RATE)
        askForStoreRating();
    else
        askForStars();
}

void RateGameWindow::initInstance() {
    FramedWindow::initInstance();
    auto& manager = RateGameManager::getInstance();
    manager.addEventListener(RateGameManager::CHANGE_STATUS, {this, &RateGameWindow::handleStatusChanged});
    manager.addEventListener(RateGameManager::RATING_SELECTED, {this, &RateGameWindow::handleRatingSelected});
}

/// An answer that was given has a status already.
void RateGameWindow::handleClose() {
    const std::string status = std::exchange(_statusWhenClosed, "");
    if (!status.empty())
        RateGameManager::getInstance().pushStatus(status);
    FramedWindow::handleClose();
}

void RateGameWindow::startPage(const std::string& titleKey, const char* statusWhenClosed) {
    _statusWhenClosed = statusWhenClosed;
    column->removeAllChildren(true);
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE, titleKey);
}

std::shared_ptr<BlueGemButton> RateGameWindow::addButton(
    toolkit::Group& row, const std::string& textKey, platform::Callback<void()> triggered) {
    const auto button = row.add<BlueGemButton>();
    button->setTextKey(textKey);
    button->addEventListener(BlueGemButton::TRIGGERED, whileAlive([triggered](platform::Event& event) {
        event.stopPropagation();
        triggered();
    }));
    return button;
}

void RateGameWindow::askForStars() {
    auto& manager = RateGameManager::getInstance();
    const bool isAskedAgain = manager.status() == RateGameStatus::STATUS_UNKNOWN_WITH_LATER_ASK;
    startPage("rate_game.like_question.title", RateGameStatus::STATUS_UNKNOWN_WITH_LATER_ASK);

    const auto row = column->add<HorizontalGroup>();
    for (int rating = 1; rating <= STARS; ++rating) {
        const auto place = row->add<toolkit::ButtonComponent>();
        const auto box = place->add<SimpleGroup>();
        box->setSize(STAR_SIZE, STAR_SIZE);
        box->add<ui::GameImage>("rate_game.star_bg")->center();
        const auto star = box->add<ui::GameImage>("rate_game.icon_star");
        star->center();
        _stars.push_back(star);
        place->addEventListener(toolkit::ButtonComponent::TRIGGERED, whileAlive([this, rating](platform::Event& event) {
            event.stopPropagation();
            showStars(rating);
        }));
    }
    const auto buttons = column->add<HorizontalGroup>(BUTTONS_GAP);
    _confirmButton = addButton(*buttons, "rate_game.like_question.confirm",
        {this, [this, &manager] { manager.confirmRating(_selectedRating); }});
    if (isAskedAgain)
        addButton(*buttons, "rate_game.rate_question.never", {&manager, &RateGameManager::askNever});
    showStars(0);
}

void RateGameWindow::showStars(int count) {
    _selectedRating = count;
    for (int i = 0; i < STARS; ++i)
        _stars[size_t(i)]->setAlpha(i < count ? 1 : 0);
    _confirmButton->setEnabled(count > 0);
}

void RateGameWindow::handleRatingSelected() {
    if (RateGameManager::getInstance().isGoodRating())
        askForStoreRating();
    else
        askForFeedback();
}

void RateGameWindow::askForStoreRating() {
    auto& manager = RateGameManager::getInstance();
    startPage("rate_game.rate_question.title.google", RateGameStatus::STATUS_LIKE_WITH_LATER_RATE);
    const auto buttons = column->add<HorizontalGroup>(BUTTONS_GAP);
    addButton(*buttons, "rate_game.rate_question.rate", {&manager, &RateGameManager::rateInStore});
    addButton(*buttons, "rate_game.rate_question.later", {&manager, &RateGameManager::rateLater});
    addButton(*buttons, "rate_game.rate_question.never", {&manager, &RateGameManager::rateNever});
}

void RateGameWindow::askForFeedback() {
    startPage("rate_game.feedback.title", RateGameStatus::STATUS_DISLIKE_WITHOUT_FEEDBACK);
    const auto input = column->add<GameTextInput>();
    input->setSize(FEEDBACK_WIDTH, FEEDBACK_HEIGHT);
    input->setTextFormat(LETTER_FORMAT);
    input->setMultiline(true);
    input->setMaxChars(FEEDBACK_CHARS);
    const auto send = addButton(*column, "rate_game.feedback.send", whileAlive([text = std::weak_ptr(input)] {
        if (const auto written = text.lock())
            RateGameManager::getInstance().sendFeedback(written->text());
    }));
    send->setEnabled(false);
    input->addEventListener(GameTextInput::CHANGE,
        {send.get(), [button = send.get(), text = input.get()] { button->setEnabled(!text->text().empty()); }});
}

void RateGameWindow::sayThanks() {
    startPage("rate_game.feedback.thanks", "");
    display::FrameClock::game().delayCall({this, &RateGameWindow::close}, THANKS_SECONDS);
}

/// Every answer that needs no further question ends the conversation.
void RateGameWindow::handleStatusChanged(platform::Event& event) {
    _statusWhenClosed.clear();
    if (*event.data<std::string>() == RateGameStatus::STATUS_DISLIKE_WITH_FEEDBACK)
        sayThanks();
    else
        close();
}

} // namespace game::screens
