#include "game/screens/user/runes/RunesScreen.h"

#include "game/core/Core.h"
#include "game/managers/ItemsManager.h"
#include "game/screens/Margins.h"
#include "game/screens/user/runes/AvatarWithRunesView.h"

namespace game::screens {

using data::SelectedRuneData;
using display::FrameClock;
using display::TransitionFunctions;
using managers::ItemsManager;
using toolkit::Anchor;
using toolkit::Borders;
using toolkit::HorizontalGroup;
using toolkit::SmartDisplayObjectContainer;
using toolkit::VerticalAlign;
using ui::GreenPriceButton;
using ui::HeaderCounterTypes;

namespace {

constexpr double HIDE_ANIMATION_DURATION = 0.2;
constexpr double SHOW_ANIMATION_DURATION = 0.25;
constexpr double SIDE_WAY = -100, FOOT_WAY = -30;
constexpr double SIDE_WIDTH = 832, FOOT_HEIGHT = 200; // Whatever slides in them: the rune stands still.

/// One view leaves over the edge that the margin is about, then the other comes from there.
void swapViews(SmartDisplayObjectContainer& former, SmartDisplayObjectContainer& next, void (Borders::*margin)(double),
    double way) {
    FrameClock::game().removeTweens(&former);
    former.setAlpha(1);
    moveMargin(former, margin, 0, way, HIDE_ANIMATION_DURATION, TransitionFunctions::easeIn).fadeTo(0);

    FrameClock::game().removeTweens(&next);
    next.setVisible(true);
    next.setAlpha(0);
    moveMargin(next, margin, way, 0, SHOW_ANIMATION_DURATION, TransitionFunctions::easeOut)
        .delay(HIDE_ANIMATION_DURATION)
        .fadeTo(1);
}

} // namespace

RunesScreen::RunesScreen() {
    header.titleKey = "screen.runes.title";
    header.counterTypes = {HeaderCounterTypes::PET_FOOD, HeaderCounterTypes::ONYXES, HeaderCounterTypes::COINS,
        HeaderCounterTypes::DIAMONDS};
}

void RunesScreen::createChildren() {
    WearScreen::createChildren();
    side->setWidth(SIDE_WIDTH);
    foot->setHeight(FOOT_HEIGHT);
    _info = stage->add<RuneInfoView>();
    _info->addEventListener(RuneInfoView::EQUIP_BUTTON_PRESSED_EVENT, {this, [this] { setMode(Mode::EQUIPPING); }});
    _spells = stage->add<RuneSpellsView>();
    _spells->place(Anchor::LEFT);
    addFoot();

    _avatars = side->add<RunesAvatarsList>();
    _avatars->addEventListener(AvatarWithRunesView::RUNE_SELECTED_EVENT, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        select(*event.data<SelectedRuneData>());
    }));
    _avatars->addEventListener(AvatarWithRunesView::AVATAR_SELECTED_EVENT, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        chooseAvatar(*event.data<int>());
    }));
    _actions = side->add<RuneActionsList>(_actionsPanel);
    for (const View& view : {View(_avatars), View(_actions)})
        view->place(Anchor::TOP_RIGHT);
}

void RunesScreen::addFoot() {
    const auto addPanel = [this] {
        const auto panel = foot->add<HorizontalGroup>(GAP, VerticalAlign::CENTER);
        panel->fillWidth();
        return panel;
    };
    const auto addButton = [this](toolkit::Group& panel, const char* textKey, platform::Callback<void()> act) {
        const auto button = panel.add<GreenPriceButton>();
        button->setTextKey(textKey);
        button->addEventListener(GreenPriceButton::TRIGGERED, whileAlive([act](platform::Event& event) {
            event.stopPropagation();
            act();
        }));
    };
    _runesPanel = addPanel();
    _runes = _runesPanel->add<UserRunesList>();
    _runes->addEventListener(UserRunesList::RUNE_SELECTED_EVENT,
        {this, [this](platform::Event& event) { select({*event.data<RuneSlot::ItemPtr>()}); }});
    addButton(*_runesPanel, "runes.actions", {this, [this] { setMode(Mode::ACTING); }});

    _equipPanel = addPanel();
    _equipPanel->add<ui::BottomTextPanel>("runes.select_avatar.description");
    addButton(*_equipPanel, "runes.equip", {this, &RunesScreen::equip});

    _actionsPanel = foot->add<RuneActionsBottomPanel>();
    for (const View& view : {View(_runesPanel), View(_equipPanel), View(_actionsPanel)})
        view->place(Anchor::BOTTOM);
}

void RunesScreen::initInstance() {
    WearScreen::initInstance();
    auto& items = ItemsManager::getInstance();
    items.addEventListener(ItemsManager::NEW_ITEM, {this, &RunesScreen::handleNewItem});
    items.addEventListener(ItemsManager::ITEM_REMOVED, {this, &RunesScreen::handleItemRemoved});
    completeSwitch();
}

void RunesScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    WearScreen::applyParams(params);
    const auto given = std::dynamic_pointer_cast<const navigation::RunesScreenParams>(params);
    if (!given && _rune.itemData)
        return;
    const auto rune = given ? given->selectedRuneData : ItemsManager::getInstance().getAnyRune();
    if (!rune) {
        closeSoon();
        return;
    }
    if (_mode != Mode::BROWSING) // That was about another one.
        setMode(Mode::BROWSING);
    select(*rune);
    _avatars->scrollToCult(_rune.cultId);
}

// --- Modes ---

bool RunesScreen::handleBackButton() {
    if (_mode == Mode::BROWSING)
        return true;
    setMode(Mode::BROWSING);
    return false;
}

RunesScreen::View RunesScreen::sideOf(Mode mode) const {
    return mode == Mode::ACTING ? View(_actions) : View(_avatars);
}

RunesScreen::View RunesScreen::footOf(Mode mode) const {
    return mode == Mode::ACTING ? View(_actionsPanel) : mode == Mode::EQUIPPING ? View(_equipPanel) : View(_runesPanel);
}

void RunesScreen::setMode(Mode mode) {
    const Mode former = std::exchange(_mode, mode);
    inputLock = core::Core::game().inputLocks().lock();
    if (sideOf(former) != sideOf(mode))
        swapViews(*sideOf(former), *sideOf(mode), &Borders::setRight, SIDE_WAY);
    swapViews(*footOf(former), *footOf(mode), &Borders::setBottom, FOOT_WAY);
    _switching.stop();
    _switching = FrameClock::game().delayCall(
        {this, &RunesScreen::completeSwitch}, HIDE_ANIMATION_DURATION + SHOW_ANIMATION_DURATION);

    _info->setEquipButtonVisible(mode == Mode::BROWSING);
    if (mode == Mode::ACTING) {
        _actions->setSelectedRuneData(_rune);
        _actionsPanel->letRead();
    }
    _avatars->setSelectingAvatar(mode == Mode::EQUIPPING);
    if (mode == Mode::EQUIPPING) {
        chooseAvatar(_avatars->firstCultId());
        _avatars->scrollToCult(_avatars->firstCultId());
    }
}

void RunesScreen::completeSwitch() {
    inputLock.release();
    for (const View& view : {View(_avatars), View(_actions)})
        view->setVisible(view == sideOf(_mode));
    for (const View& view : {View(_runesPanel), View(_equipPanel), View(_actionsPanel)})
        view->setVisible(view == footOf(_mode));
}

// --- The rune ---

void RunesScreen::select(const SelectedRuneData& rune) {
    _rune = rune;
    _avatars->setSelectedThingId(rune.itemData->artifactId());
    _runes->setSelectedArtifactId(rune.itemData->artifactId());
    _info->setSelectedRuneData(rune);
    _spells->setItemData(*rune.itemData);
}

void RunesScreen::chooseAvatar(int cultId) {
    _chosenCultId = cultId;
    _avatars->setSelectedCultId(cultId);
}

void RunesScreen::equip() {
    const platform::Callback<void()> stay{this, [this] {
                                              waiting.end();
                                              _isMoving = false;
                                          }};
    waiting.begin(stay);
    _isMoving = true;
    ItemsManager::getInstance().equipRune(_rune.itemData, _chosenCultId,
        {this,
            [this] {
                _rune.cultId = _chosenCultId;
                _info->setSelectedRuneData(_rune);
                setMode(Mode::BROWSING);
                if (!_isMoving)
                    waiting.end();
            }},
        stay);
}

void RunesScreen::handleNewItem(platform::Event& event) {
    const auto& item = event.data<ItemsManager::NewItem>()->itemData;
    if (!_rune.itemData || item->artifactId() != _rune.itemData->artifactId())
        return;
    _rune.itemData = item;
    _info->setSelectedRuneData(_rune);
    _spells->setItemData(*item);
    if (_mode == Mode::ACTING)
        _actions->updateRune(_rune);
    _actionsPanel->unlock();
}

void RunesScreen::handleItemRemoved(platform::Event& event) {
    if (!_rune.itemData || *event.data<int>() != _rune.itemData->artifactId())
        return;
    const bool isUnequipping = _actionsPanel->isUnequipping();
    _actionsPanel->unlock();
    if (std::exchange(_isMoving, false)) {
        if (_mode == Mode::BROWSING) // The answer is here too.
            waiting.end();
        return;
    }
    inputLock.release();
    if (_mode == Mode::ACTING)
        setMode(Mode::BROWSING);
    if (const auto rune = ItemsManager::getInstance().getAnyRune())
        select(*rune);
    else if (isUnequipping) // It is the only one, and about to arrive in the bag.
        select({_rune.itemData});
    else
        close();
}

} // namespace game::screens
