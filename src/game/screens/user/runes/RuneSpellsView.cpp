#include "game/screens/user/runes/RuneSpellsView.h"

#include "display/Tween.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/screens/user/SpellTexts.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "proto/common.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;
using toolkit::VerticalAlign;

namespace {

constexpr double WIDTH_NO_DESCRIPTION = 91;
constexpr double WIDTH_WITH_DESCRIPTION = 800;
constexpr double DESCRIPTION_WIDTH = 694;
constexpr double RIM = 14;
constexpr double GAP = 14;
constexpr double ICON_SIZE = 64, ICON_MARGIN = 22;
constexpr double ENDS_MARGIN = 7;

} // namespace

void RuneSpellsView::createChildren() {
    PlainButton::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill().center().margin().setTo(-RIM);
    _column = add<toolkit::VerticalGroup>();
    _column->place(toolkit::Anchor::LEFT, {.top = ENDS_MARGIN, .bottom = ENDS_MARGIN});
}

void RuneSpellsView::initInstance() {
    PlainButton::initInstance();
    setWidth(WIDTH_NO_DESCRIPTION);
}

void RuneSpellsView::setItemData(const data::ItemData& rune) {
    _column->removeAllChildren(true);
    _descriptions.clear();
    for (const int spellId : rune.artifactInfo()->spells()) {
        const auto spell = dic().getSpell(spellId);
        if (!spell)
            continue;
        const auto row = _column->add<toolkit::HorizontalGroup>(GAP, VerticalAlign::CENTER);
        row->margin().setLeft(GAP);
        const auto box = row->add<toolkit::SimpleGroup>();
        box->setSize(ICON_SIZE, ICON_SIZE + 2 * ICON_MARGIN);
        box->add<ui::RecordImage>(spell->small_icon(), ICON_SIZE)->center();
        const auto description = row->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_36_WHITE);
        description->setWidth(DESCRIPTION_WIDTH);
        description->setTextProvider(SpellTexts::description(spellId));
        _descriptions.push_back(description);
    }
    setDescriptionAlpha(_descriptionAlpha);
    setVisible(!_descriptions.empty());
}

void RuneSpellsView::setDescriptionAlpha(double alpha) {
    _descriptionAlpha = alpha;
    for (const auto& description : _descriptions) {
        description->setAlpha(alpha);
        description->setVisible(alpha != 0);
    }
}

/// From where it stands, if it is moving.
void RuneSpellsView::handleTriggered() {
    PlainButton::handleTriggered();
    _isOpen = !_isOpen;
    auto& clock = FrameClock::game();
    clock.removeTweens(this);
    clock.tween(this, 0.3, TransitionFunctions::easeOut)
        .animate(
            &RuneSpellsView::width, &RuneSpellsView::setWidth, _isOpen ? WIDTH_WITH_DESCRIPTION : WIDTH_NO_DESCRIPTION);
    clock.tween(this, _isOpen ? 0.2 : 0.1, _isOpen ? TransitionFunctions::easeIn : TransitionFunctions::easeOut)
        .animate(&RuneSpellsView::descriptionAlpha, &RuneSpellsView::setDescriptionAlpha, _isOpen ? 1 : 0)
        .delay(_isOpen ? 0.1 : 0);
}

} // namespace game::screens
