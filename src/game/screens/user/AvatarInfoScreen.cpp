#include "game/screens/user/AvatarInfoScreen.h"

#include "game/audio/SoundsManager.h"
#include "game/data/EventsConsts.h"
#include "game/data/EventsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/EventsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/NewItemsPresenter.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/background/Plate.h"
#include "game/ui/header/Header.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/events.pb.h"

#include <algorithm>

namespace game::screens {

using data::EventsUtils;
using managers::AvatarsManager;
using managers::EventsManager;
using managers::ItemsManager;
using navigation::AvatarInfoScreenParams;
using navigation::ScreenManager;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;
using ui::GreenPriceButton;

namespace {

constexpr double MARGIN = 20;
constexpr double BOTTOM_HEIGHT = 200;
constexpr double CARDS_GAP = 10;
constexpr double DESCRIPTION_WIDTH = 700;
constexpr double DESCRIPTION_X = 460, PICTURE_X = -200; // From the middle of the screen.
constexpr double PICTURE_BOTTOM = 290;                  // His head stands below the title.
constexpr double LIGHT_BOTTOM = 770;
constexpr double CARDS_SCALE = 0.86; // He is what one looks at.
constexpr double NEW_CARDS_ANIMATION_DELAY = 0.5;
constexpr double NEW_CARDS_ANIMATION_STEP = 0.1;

} // namespace

bool AvatarInfoScreen::accepts(const navigation::BaseScreenParams* params) {
    return dynamic_cast<const AvatarInfoScreenParams*>(params) ||
           dynamic_cast<const navigation::BaseEventScreenParams*>(params);
}

AvatarInfoScreen::AvatarInfoScreen() {
    setBackground("leagues.bg_image");
    header.needHeaderBg = false;
}

void AvatarInfoScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    if (const auto* own = dynamic_cast<const AvatarInfoScreenParams*>(params.get())) {
        _cult = dic().getCult(own->cultId);
        _newArtikulIds = own->newArtikulIds;
    } else if (const auto* ofEvent = dynamic_cast<const navigation::BaseEventScreenParams*>(params.get())) {
        readEvent(ofEvent->eventData);
    }
    removeAllChildren(true);
    if (!_cult)
        return;
    addRegions();
    showProgress();
    showCards();
    ItemsManager::getInstance().addEventListener(ItemsManager::INVENTORY_CHANGED, {this, &AvatarInfoScreen::update});
    AvatarsManager::getInstance().addEventListener(AvatarsManager::AVATARS_DATA_CHANGED, whileAlive([this] {
        showTitle();
        showProgress();
    }));
}

void AvatarInfoScreen::readEvent(const EventPtr& event) {
    _event = event;
    EventsManager::getInstance().getEventReward(event);
    const auto tags = EventsUtils::parseMeta(*event);
    const auto cult = tags.find(data::EventsConsts::META_CULT);
    if (cult == tags.end() || cult->second.empty())
        return;
    _cult = dic().getCult(cult->second[0]);
    if (_cult)
        _newArtikulIds = managers::NewItemsPresenter::getInstance().getAndClearNewItemsForAvatar(_cult->cult_id());
}

// --- What one sees ---

void AvatarInfoScreen::addRegions() {
    addPicture();
    const auto column = add<toolkit::VerticalGroup>(MARGIN, HorizontalAlign::CENTER);
    column->fill();
    column->margin().setTo(MARGIN, MARGIN, ui::Header::HEIGHT, MARGIN);
    addDescription(*column);
    addBottom(*column);
    _cardsRow = add<toolkit::Group>(); // Before the rest: cards that turn come nearer.
    _cardsRow->setScale(CARDS_SCALE);
    _cardsRow->place(Anchor::BOTTOM, {.bottom = BOTTOM_HEIGHT + 2 * MARGIN});
}

/// He rises behind his cards, as large as in a duel.
void AvatarInfoScreen::addPicture() {
    if (_event)
        ui::addLight(*this).place(Anchor::BOTTOM, {.left = 2 * PICTURE_X, .bottom = LIGHT_BOTTOM});
    ui::addDusk(*this); // Over the light too: it reaches the title.
    add<ui::RecordImage>(_cult->big_icon())->place(Anchor::BOTTOM, {.left = 2 * PICTURE_X, .bottom = PICTURE_BOTTOM});
}

void AvatarInfoScreen::addDescription(toolkit::Group& column) {
    const auto place = column.add<SimpleGroup>();
    place->fill();
    place->margin().setBottom(ui::Card3D::CARD_HEIGHT * CARDS_SCALE + MARGIN);
    const auto plate = place->add<SimpleGroup>();
    plate->place(Anchor::CENTER, {.left = 2 * DESCRIPTION_X});
    ui::addPlate(*plate);
    const auto description = plate->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE.centred());
    description->margin().setTo(MARGIN);
    description->setWidth(DESCRIPTION_WIDTH);
    if (_event)
        description->setTextProvider([this] { return parsed(eventTemplate().description()); });
    else
        description->setTextKey("avatar_info.description");
}

void AvatarInfoScreen::addBottom(toolkit::Group& column) {
    const auto row = column.add<HorizontalGroup>(MARGIN, VerticalAlign::CENTER);
    row->fillWidth();
    _bottomPanel = row->add<ui::BottomTextPanel>();
    addAction(*row);
    if (_event)
        return;
    const auto back = row->add<GreenPriceButton>();
    back->setTextKey("button.back");
    back->addEventListener(GreenPriceButton::TRIGGERED, {this, &AvatarInfoScreen::close});
}

/// An avatar that is still closed may be for sale, but not while its new cards are shown.
void AvatarInfoScreen::addAction(toolkit::Group& row) {
    const auto avatar = dic().getAvatarByCultAndGender(_cult->cult_id(), 0);
    const bool isForSale = avatar && avatar->has_option_id() && _newArtikulIds.empty() &&
                           !AvatarsManager::getInstance().canBeEquipped(_cult->cult_id());
    if (!_event && !isForSale)
        return;
    const auto button = row.add<GreenPriceButton>();
    if (_event) {
        button->setTextProvider([this] { return parsed(eventTemplate().button_title()); });
        button->addEventListener(GreenPriceButton::TRIGGERED, {this, &AvatarInfoScreen::close});
        return;
    }
    button->setTextKey("avatar_info.buy_button");
    button->addEventListener(GreenPriceButton::TRIGGERED, whileAlive([this, optionId = avatar->option_id()] {
        const auto params = std::make_shared<navigation::PaymentOptionInfoScreenParams>(optionId);
        params->openCallback = {this, &AvatarInfoScreen::close};
        ScreenManager::getInstance().openScreenByName(ScreenNames::PAYMENT_OPTION_INFO, params);
    }));
}

const proto::main::dictionaryData::EventTemplate& AvatarInfoScreen::eventTemplate() const {
    _event->updateDics(); // The player may have chosen another language meanwhile.
    return *_event->templateDic();
}

std::string AvatarInfoScreen::parsed(const std::string& text) const {
    return EventsUtils::parseText(text, *_event);
}

void AvatarInfoScreen::update() {
    showProgress();
    showCards();
}

void AvatarInfoScreen::showTitle() {
    auto& screens = ScreenManager::getInstance();
    if (screens.currentScreenName() != screenName())
        return;
    const auto cult = dic().getCult(_cult->cult_id()); // In the present language.
    screens.setTitleText(_event ? parsed(eventTemplate().title()) : cult ? cult->title() : "");
}

void AvatarInfoScreen::showProgress() {
    if (_event) {
        _bottomPanel->setTextKey("avatar_info.all_cards_collected");
        return;
    }
    _bottomPanel->setTextProvider([cultId = _cult->cult_id()] {
        const auto& avatars = AvatarsManager::getInstance();
        return getText("avatar_info.collected_cards") + " " + std::to_string(avatars.getCultCollectedItems(cultId)) +
               "/" + std::to_string(avatars.getTotalCultItems(cultId));
    });
}

// --- The cards ---

void AvatarInfoScreen::showCards() {
    _areCardsOutdated = _isRevealing;
    if (_isRevealing)
        return;
    _newCards.clear();
    std::vector<std::shared_ptr<AvatarSpellCardButton>> cards;
    for (const auto& spell : data::SpellsUtils::getUpgradableAvatarSpellsData(_cult->cult_id())) {
        const bool isNew = std::ranges::count(_newArtikulIds, spell.artikulId) > 0;
        cards.push_back(platform::create<AvatarSpellCardButton>(spell, isNew));
        if (isNew)
            _newCards.push_back(cards.back());
    }
    _newArtikulIds.clear();
    layOutCards(cards);
}

/// When one turns, it comes nearer: those in the middle lie above the others.
void AvatarInfoScreen::layOutCards(const std::vector<std::shared_ptr<AvatarSpellCardButton>>& cards) {
    constexpr double STEP = ui::Card3D::CARD_WIDTH + CARDS_GAP;
    _cardsRow->removeAllChildren(true);
    const size_t count = cards.size(), middle = (count + 1) / 2;
    const double width = count == 0 ? 0 : double(count) * STEP - CARDS_GAP;
    _cardsRow->setSize(width * CARDS_SCALE, ui::Card3D::CARD_HEIGHT * CARDS_SCALE);
    for (size_t i = 0; i < count; ++i)
        cards[i]->setPosition(double(i) * STEP, 0);
    for (size_t i = count; i > middle; --i)
        _cardsRow->addChild(cards[i - 1]);
    for (size_t i = 0; i < middle; ++i)
        _cardsRow->addChild(cards[i]);
}

void AvatarInfoScreen::completeShow() {
    BaseScreen::completeShow();
    if (_isRevealPlayed || _newCards.empty())
        return;
    _isRevealing = _isRevealPlayed = true;
    for (size_t i = 0; i < _newCards.size(); ++i) {
        const bool isLast = i + 1 == _newCards.size();
        display::FrameClock::game().delayCall(
            {this,
                [this, card = _newCards[i], isLast] {
                    card->animate(isLast ? platform::Callback<void()>{this, &AvatarInfoScreen::completeReveal}
                                         : platform::Callback<void()>());
                }},
            NEW_CARDS_ANIMATION_DELAY + NEW_CARDS_ANIMATION_STEP * double(i));
    }
}

void AvatarInfoScreen::completeReveal() {
    _isRevealing = false;
    _newCards.clear();
    if (_areCardsOutdated)
        showCards();
}

// --- How it comes and goes ---

void AvatarInfoScreen::show(platform::Callback<void()> callback) {
    BaseScreen::show(std::move(callback));
    if (!_cult)
        return;
    showTitle();
    if (!_event)
        return;
    managers::UserProperties::sendEvent("window", "avatar unlocked", {{"cult_id", _cult->cult_id()}});
    if (!std::exchange(_isSoundPlayed, true) && _event->typeDic()->has_sound_key())
        audio::SoundsManager::getInstance().playSoundEffect(_event->typeDic()->sound_key());
}

/// Only now the event has been seen: another screen may have covered ours meanwhile.
void AvatarInfoScreen::destroy() {
    if (_event)
        EventsManager::getInstance().handleCloseCurrentEventWindow();
    BaseScreen::destroy();
}

} // namespace game::screens
