#include "game/combat/tutorial/CombatPveTutorialView.h"

#include "display/Image.h"
#include "display/Tween.h"
#include "game/combat/tutorial/TutorialHintCastSpell.h"
#include "game/combat/tutorial/TutorialHintMessage.h"
#include "game/combat/tutorial/TutorialHintShowSkill.h"
#include "game/combat/tutorial/TutorialHintSwapCells.h"
#include "game/combat/tutorial/TutorialHintTapLongEffect.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/windows/NoticeWindows.h"
#include "proto/dictionary/campaign.pb.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

namespace game::combat {

using toolkit::StageSizeProcessor;

namespace {

constexpr double VEIL_ALPHA = 0.8;
constexpr double VEIL_SECONDS = 0.3; // The coin that began the duel leaves meanwhile.
constexpr double UNVEIL_SECONDS = 0.75;

/// The kinds of hints, by the numbers that records use.
enum TutorialHintTypes { SWAP_CELLS = 1, SHOW_SKILL, CAST_SPELL, MESSAGE, TAP_LONG_EFFECT };

/// Null for a kind that nobody knows.
std::shared_ptr<TutorialHint> createHint(
    const TutorialHintParameters::Record& record, const std::shared_ptr<CombatView>& combatView) {
    switch (record->type_id()) {
    case SWAP_CELLS:
        return platform::create<TutorialHintSwapCells>(record, combatView);
    case SHOW_SKILL:
        return platform::create<TutorialHintShowSkill>(record, combatView);
    case CAST_SPELL:
        return platform::create<TutorialHintCastSpell>(record, combatView);
    case MESSAGE:
        return platform::create<TutorialHintMessage>(record, combatView);
    case TAP_LONG_EFFECT:
        return platform::create<TutorialHintTapLongEffect>(record, combatView);
    default:
        return nullptr;
    }
}

} // namespace

void CombatPveTutorialView::initInstance() {
    SimpleGroup::initInstance();
    setSize(CombatView::WIDTH, CombatView::HEIGHT);
}

void CombatPveTutorialView::createChildren() {
    SimpleGroup::createChildren();
    setVisible(false);
    const auto middle = add<SmartDisplayObjectContainer>();
    middle->center();
    middle->setSize(0, 0);
    _veil = middle->add<display::Quad>(1, 1, 0x000000);
    _veil->setAlpha(VEIL_ALPHA);
    StageSizeProcessor::registerListener(this);
    handleStageResize(StageSizeProcessor::width(), StageSizeProcessor::height());
}

void CombatPveTutorialView::destroy() {
    StageSizeProcessor::unregisterListener(this);
    closeHints();
    SimpleGroup::destroy();
}

/// The duel is never shown smaller than it is laid out: so it covers the whole screen.
void CombatPveTutorialView::handleStageResize(int width, int height) {
    _veil->resize(width, height);
    _veil->setPosition(-width / 2.0, -height / 2.0);
}

void CombatPveTutorialView::processTurn(int turnNumber) {
    if (std::exchange(_lastTurnNumber, turnNumber) == turnNumber)
        return;
    closeHints();
    const auto& hints = dic().getPveHints(_pveCombatId, turnNumber);
    _hints.assign(hints.begin(), hints.end());
    showNextHint();
}

void CombatPveTutorialView::showNextHint() {
    const auto combatView = _combatView.lock();
    while (!_hint && !_hints.empty() && combatView) {
        const auto record = _hints.front();
        _hints.erase(_hints.begin());
        _hint = createHint(record, combatView);
    }
    if (!_hint) {
        if (visible())
            liftVeil();
        return;
    }
    combatView->deselectSpell(); // Its window would lie below the veil, and take the tap that is meant for the hint.
    if (!visible())
        _veil->setAlpha(0.01); // With none it would let the first touch through.
    setVisible(true);
    auto& clock = display::FrameClock::game();
    clock.removeTweens(_veil.get());
    clock.tween(_veil, VEIL_SECONDS).fadeTo(VEIL_ALPHA);
    _hint->addEventListener(TutorialHint::CLOSE, {this, &CombatPveTutorialView::closeHint});
    _hint->addEventListener(TutorialHint::FAILED, {this, &CombatPveTutorialView::handleFailure});
    const auto& field = combatView->fieldView();
    if (field->fieldFilled())
        showHint();
    else
        field->addEventListener(CombatField::EVENT_FIELD_FILLED, {this, &CombatPveTutorialView::showHint});
}

/// Until it has gone it takes the touches: who taps once too often doesn't mean what lies below.
void CombatPveTutorialView::liftVeil() {
    auto& fading = display::FrameClock::game().tween(_veil, UNVEIL_SECONDS).fadeTo(0);
    fading.onComplete(whileAlive([this] { setVisible(false); }));
}

void CombatPveTutorialView::showHint() {
    if (const auto combatView = _combatView.lock())
        combatView->fieldView()->removeEventListener(
            CombatField::EVENT_FIELD_FILLED, {this, &CombatPveTutorialView::showHint});
    if (!_hint)
        return;
    addChild(_hint);
    updateSize();
    _hint->show();
}

void CombatPveTutorialView::closeHint() {
    const auto hint = std::exchange(_hint, nullptr);
    if (!hint)
        return;
    hint->removeFromParent();
    hint->dispose();
    toolkit::TooltipOrganizer::hideCurrentTooltip(); // A tap on what was lifted may have opened one.
    showNextHint();
}

void CombatPveTutorialView::closeHints() {
    _hints.clear();
    closeHint();
}

void CombatPveTutorialView::handleFailure(platform::Event& event) {
    const auto window = ui::createErrorWindow(*event.data<std::string>());
    window->closeHandler = {this, &CombatPveTutorialView::closeHint};
    window->open();
}

} // namespace game::combat
