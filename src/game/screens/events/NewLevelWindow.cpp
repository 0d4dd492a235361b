#include "game/screens/events/NewLevelWindow.h"

#include "corelib/Logger.h"
#include "game/audio/SoundsManager.h"
#include "game/data/EventsConsts.h"
#include "game/data/EventsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/EventsManager.h"
#include "game/managers/UserProperties.h"
#include "game/ui/rewards/ChestCardsAndInfoProvider.h"
#include "game/ui/text/GameTextField.h"
#include "proto/dictionary/events.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using data::EventsUtils;
using display::FrameClock;
using managers::EventsManager;
using toolkit::HorizontalAlign;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr double BANNER_WIDTH = 460, BANNER_HEIGHT = 216;
constexpr double GAP = 20;
constexpr double HINT_GAP = 40;
constexpr double FIRST_CARD_DELAY = 0.3;
constexpr double CARDS_DELAY_STEP = 0.1;

} // namespace

std::shared_ptr<NewLevelWindow> NewLevelWindow::createFor(const std::shared_ptr<data::EventData>& event) {
    const auto tags = EventsUtils::parseMeta(*event);
    const auto numbers = tags.find(data::EventsConsts::META_INT);
    const auto level =
        numbers == tags.end() || numbers->second.empty() ? nullptr : dic().getUserLevel(numbers->second[0]);
    if (!level)
        corelib::Logger::logWarning("NewLevelWindow", "Nobody knows which level was reached");
    return level ? platform::create<NewLevelWindow>(event, level) : nullptr;
}

NewLevelWindow::NewLevelWindow(std::shared_ptr<data::EventData> event, LevelPtr level)
    : _event(std::move(event)), _level(std::move(level)) {
    showBg = true;
    bgAlpha = 0.9;
    mostScale = READABLE_SCALE;
}

void NewLevelWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    EventsManager::getInstance().getEventReward(_event);

    const auto column = platform::create<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    mainGroup->addChild(column);
    const auto box = column->add<toolkit::SimpleGroup>();
    box->setSize(BANNER_WIDTH, BANNER_HEIGHT);
    _banner = box->add<animation::AnimationContainer>("event.new_level");
    _banner->center();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_38_GRADIENT)->setTextProvider([event = _event] {
        event->updateDics();
        return EventsUtils::parseText(event->templateDic()->title(), *event);
    });
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_21_LIGHT_BLUE, "new_level.rewards");
    addCards(*column->add<toolkit::HorizontalGroup>(GAP));
    const auto hint =
        column->add<GameTextField>(BitmapTextFormats::MEDIUM_21_WHITE_LEFT, "new_level.click_to_continue");
    hint->margin().setTop(HINT_GAP);

    managers::UserProperties::sendEvent("window", "level up", {{"level", int(_level->level_id())}});
}

void NewLevelWindow::addCards(toolkit::Group& row) {
    ui::ChestCardsAndInfoProvider rewards(_level->rewards());
    for (; rewards.currentItem(); rewards.goToNextCard()) {
        _cards.push_back(rewards.currentItem()->cardView);
        row.addChild(_cards.back());
    }
}

void NewLevelWindow::handleReadyForOpen() {
    LayoutPopupContainer::handleReadyForOpen();
    if (_event->typeDic()->has_sound_key())
        audio::SoundsManager::getInstance().playSoundEffect(_event->typeDic()->sound_key());
    _banner->play(
        {.state = "begin", .completeCallback = {this, [this] { _banner->play({.state = "loop", .isLooped = true}); }}});
    FrameClock::game().delayCall({this, &NewLevelWindow::turnCards}, FIRST_CARD_DELAY);
}

void NewLevelWindow::turnCards() {
    for (size_t i = 0; i < _cards.size(); ++i)
        FrameClock::game().delayCall(
            {_cards[i].get(), [card = _cards[i].get()] { card->playRotateAnimation(); }}, CARDS_DELAY_STEP * double(i));
}

void NewLevelWindow::handleClose() {
    EventsManager::getInstance().handleCloseCurrentEventWindow();
    LayoutPopupContainer::handleClose();
}

} // namespace game::screens
