#include "game/screens/events/BaseEventScreen.h"

#include "game/audio/SoundsManager.h"
#include "game/data/EventsConsts.h"
#include "game/data/EventsUtils.h"
#include "game/managers/BillingManager.h"
#include "game/managers/EventsManager.h"
#include "game/managers/UserProperties.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/events.pb.h"

namespace game::screens {

using managers::EventsManager;
using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using toolkit::VerticalAlign;

namespace {

constexpr double MARGIN = 20;
constexpr double BUTTON_WIDTH = 484;

} // namespace

BaseEventScreen::BaseEventScreen(bool hasTeller) : _hasTeller(hasTeller) {
    header.needShowHeader = false;
    header.needBackButton = false;
    header.needHeaderBg = false;
    setBackground("world.bg.blur");
    setShaded();
}

void BaseEventScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    const auto* event = dynamic_cast<const Params*>(params.get());
    if (!event || !event->eventData || !event->eventData->templateDic())
        return;
    _event = event->eventData;
    _tags = data::EventsUtils::parseMeta(*_event);
    EventsManager::getInstance().getEventReward(_event);
    addRegions();
}

void BaseEventScreen::addRegions() {
    const auto column = add<toolkit::VerticalGroup>();
    column->fill();

    const auto upper = column->add<HorizontalGroup>(0, VerticalAlign::CENTER);
    upper->fill();
    upper->margin().setTo(0, MARGIN, 0, 0);
    if (_hasTeller) {
        const auto teller = upper->add<SimpleGroup>();
        teller->fill();
        teller->add<ui::GameImage>("events.new_level.npc")->center();
    }
    const auto area = upper->add<SimpleGroup>();
    area->fill();
    addContent(*area);
    area->setVisible(area->childCount() > 0); // With nothing beside him, who tells stands in the middle.

    const auto lower = column->add<HorizontalGroup>(MARGIN, VerticalAlign::CENTER);
    lower->fillWidth();
    lower->margin().setTo(MARGIN, MARGIN, 0, MARGIN);
    _description = lower->add<ui::BottomTextPanel>();
    _button = lower->add<ui::GreenPriceButton>();
    _button->setWidth(BUTTON_WIDTH);
    _button->addEventListener(ui::GreenPriceButton::TRIGGERED, {this, &BaseEventScreen::close});
}

void BaseEventScreen::show(platform::Callback<void()> callback) {
    BaseScreen::show(std::move(callback));
    if (!_event)
        return;
    _description->setTextProvider([this] { return descriptionText(); });
    _button->setTextProvider([this] { return parsed(eventTemplate().button_title()); });
    if (!std::exchange(_isSoundPlayed, true) && _event->typeDic()->has_sound_key())
        audio::SoundsManager::getInstance().playSoundEffect(_event->typeDic()->sound_key());
}

void BaseEventScreen::destroy() {
    if (_event)
        EventsManager::getInstance().handleCloseCurrentEventWindow();
    BaseScreen::destroy();
}

const proto::main::dictionaryData::EventTemplate& BaseEventScreen::eventTemplate() const {
    _event->updateDics(); // The player may have chosen another language meanwhile.
    return *_event->templateDic();
}

std::string BaseEventScreen::descriptionText() const {
    return parsed(eventTemplate().description());
}

std::string BaseEventScreen::titleText() const {
    return parsed(eventTemplate().title());
}

std::string BaseEventScreen::parsed(const std::string& text) const {
    return data::EventsUtils::parseText(text, *_event, [this](const std::string& name) {
        const int optionId = tag(data::EventsConsts::META_PAYMENT_OPTION);
        return name == "price" ? managers::BillingManager::getInstance().getPriceStringForOption(optionId) : "";
    });
}

int BaseEventScreen::tag(int meta, size_t place) const {
    const auto values = _tags.find(meta);
    return values != _tags.end() && place < values->second.size() ? values->second[place] : 0;
}

corelib::Properties BaseEventScreen::count(
    const std::string& name, const corelib::Properties& more, const char* category) {
    return managers::UserProperties::sendEvent(category, name, more);
}

} // namespace game::screens
