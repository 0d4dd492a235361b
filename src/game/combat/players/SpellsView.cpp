#include "game/combat/players/SpellsView.h"

#include "display/Tween.h"
#include "game/combat/animation/CombatSounds.h"
#include "game/combat/model/CombatGameModel.h"
#include "game/combat/model/LockableCombatContent.h"
#include "game/combat/players/RuneView.h"

namespace game::combat {

using display::FrameClock;
using toolkit::Anchor;

namespace {

constexpr double WIDTH = 486;
constexpr double HEIGHT = 182;
constexpr double GAP = 16;
/// They stand in the gap between the field and the spells.
constexpr double ITEMS_SCALE = 0.75;
constexpr double SPELLS_TOP = 14;
constexpr double SPELLS_HEIGHT = 92;
constexpr double SLOT_WIDTH = 70;
constexpr double SLOT_INNER_BOTTOM = 22;

constexpr double HIGHLIGHT_ANIMATION_DELAY_PER_ITEM = 0.15;
constexpr double APPEAR_SECONDS = 0.8;
constexpr double DISAPPEAR_SECONDS = 1;

} // namespace

void SpellsView::initInstance() {
    VerticalGroup::initInstance();
    setSize(WIDTH, HEIGHT);
}

void SpellsView::createChildren() {
    VerticalGroup::createChildren();
    setHAlign(toolkit::HorizontalAlign::CENTER);
    setVAlign(toolkit::VerticalAlign::BOTTOM);
    setRenderByLayersEnabled(true);
    setAlpha(0);
    _itemsGroup = add<toolkit::HorizontalGroup>(GAP);
    _itemsGroup->setScale(ITEMS_SCALE);

    const auto box = add<toolkit::SimpleGroup>();
    _bg = box->add<ui::GameImage>("combat.spells_bg");
    _spellsGroup = box->add<toolkit::HorizontalGroup>(GAP);
    _spellsGroup->setHeight(SPELLS_HEIGHT);
    _spellsGroup->place(Anchor::TOP, {.top = SPELLS_TOP});
}

void SpellsView::setPets(
    const std::shared_ptr<PetView>& leftPlayerPet, const std::shared_ptr<PetView>& rightPlayerPet) {
    _leftPet = leftPlayerPet;
    _rightPet = rightPlayerPet;
}

void SpellsView::startGame(const std::shared_ptr<CombatGameModel>& gameModel) {
    addSpells(*gameModel);
    addItems(*gameModel);
    const auto& players = gameModel->instantPlayers();
    if (_leftPet)
        showPet(*_leftPet, players.leftPlayer().spells().pet());
    if (_rightPet)
        showPet(*_rightPet, players.rightPlayer().spells().pet());
    setTouchable(false); // Whoever is still tapping through what was said before means none of them.
    FrameClock::game().tween(this, APPEAR_SECONDS).fadeTo(1).onComplete(whileAlive([this] { setTouchable(true); }));
}

void SpellsView::addSpells(const CombatGameModel& gameModel) {
    int index = 0;
    for (const auto& spell : gameModel.instantPlayers().leftPlayer().spells().pureSpells()) {
        if (gameModel.isSpellLocked(index++)) {
            addLockedSlot();
            continue;
        }
        const auto view = _spellsGroup->add<SpellView>();
        init(*view, spell);
        _spellViews.push_back(view);
    }
}

void SpellsView::addLockedSlot() {
    const auto slot = _spellsGroup->add<toolkit::SimpleGroup>();
    slot->setSize(SLOT_WIDTH, SPELLS_HEIGHT);
    slot->padding().setBottom(SLOT_INNER_BOTTOM);
    slot->add<ui::GameImage>("lock.blue.s")->center();
}

void SpellsView::addItems(const CombatGameModel& gameModel) {
    const auto& spells = gameModel.instantPlayers().leftPlayer().spells();
    _itemsGroup->setVisible(!gameModel.isContentLocked(LockableCombatContent::CONSUMABLES) &&
                            !(spells.runes().empty() && spells.consumables().empty()));
    if (!_itemsGroup->visible())
        return;
    for (const auto& rune : spells.runes())
        init(*_itemsGroup->add<RuneView>(), rune);
    for (const auto& elixir : spells.consumables()) {
        const auto view = _itemsGroup->add<ConsumableView>();
        init(*view, elixir);
        _elixirViews.push_back(view);
    }
}

void SpellsView::showPet(PetView& view, const std::shared_ptr<SpellModel>& pet) {
    view.setVisible(pet != nullptr);
    if (pet)
        init(view, pet);
}

void SpellsView::init(BaseSpellView& view, const std::shared_ptr<SpellModel>& spell) {
    view.init(spell);
    view.addEventListener(BaseSpellView::TRIGGERED, {this, &SpellsView::handleTriggered});
}

void SpellsView::handleTriggered(platform::Event& event) {
    event.stopPropagation();
    const auto view = std::static_pointer_cast<BaseSpellView>(event.currentTarget()->shared_from_this());
    dispatchEventWith(SPELL_VIEW_CLICKED_EVENT, false, view);
}

void SpellsView::setActive(bool isActive) {
    if (std::exchange(_isActive, isActive) == isActive)
        return;
    int readySpells = 0;
    for (const auto& view : _spellViews) {
        view->setActive(isActive);
        if (isActive && view->isActiveState())
            view->playReadyAnimation(HIGHLIGHT_ANIMATION_DELAY_PER_ITEM * readySpells++);
    }
    for (const auto& view : _elixirViews)
        view->setActive(isActive);
    if (readySpells > 0)
        CombatSounds::play("battle_spell_readyspell");
}

void SpellsView::deselectSpell() {
    for (const auto& view : _spellViews)
        view->setSelected(false);
    for (const auto& view : _elixirViews)
        view->setSelected(false);
    for (const auto& pet : {_leftPet, _rightPet})
        if (pet)
            pet->setSelected(false);
}

void SpellsView::endGame() {
    setTouchable(false); // A spell touched now would leave its hint over the ending.
    FrameClock::game().removeTweens(this);
    FrameClock::game().tween(this, DISAPPEAR_SECONDS).fadeTo(0).onComplete({this, [this] { removeFromParent(true); }});
}

std::shared_ptr<toolkit::SmartDisplayObjectContainer> SpellsView::getSpellView(int spellNum) const {
    if (spellNum < 1 || spellNum > _spellsGroup->childCount())
        return nullptr;
    return std::static_pointer_cast<toolkit::SmartDisplayObjectContainer>(_spellsGroup->childAt(spellNum - 1));
}

} // namespace game::combat
