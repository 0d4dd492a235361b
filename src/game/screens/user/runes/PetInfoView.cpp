/*
 * Shows a pet's animated figure between two ribbons, its name above and its description below. All
 * of it comes from the spell that the pet's dictionary entry names. createChildren() builds the
 * empty parts, and setItemData() fills them and may be called again for another pet. It uses those
 * parts directly, so they have to exist by then.
 */
#include "game/screens/user/runes/PetInfoView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/screens/user/SpellTexts.h"
#include "game/screens/user/runes/NameRibbon.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using toolkit::Anchor;
using ui::BitmapTextFormats;

namespace {

constexpr double FIGURE_SCALE = 2;
constexpr double FIGURE_HEIGHT = 420;
constexpr double TEXT_WIDTH = 550;
constexpr double BUTTON_HEIGHT = 90; // Of the one that stands below us.

struct Figure {
    std::string link;
    std::string state;
};

/// The pet itself, or else what it does. Empty when neither can be seen.
Figure figureOf(const proto::main::dictionaryData::Spell& spell) {
    // The spell's own picture comes first. Otherwise the effects are tried in their order, and the
    // first one known to the dictionary that has a picture wins. The state to play depends on the
    // source: "active" for the spell, "loop" for an effect.
    if (!spell.combat_animation_picture().empty())
        return {spell.combat_animation_picture(), "active"};
    for (const int effectId : spell.mod_effects())
        if (const auto effect = dic().getModifyingEffect(effectId);
            effect && !effect->combat_animation_picture().empty())
            return {effect->combat_animation_picture(), "loop"};
    return {};
}

} // namespace

void PetInfoView::createChildren() {
    SimpleGroup::createChildren();
    const auto column = add<toolkit::VerticalGroup>(0, toolkit::HorizontalAlign::CENTER);
    // Leaves room at the bottom, so that the description does not run under the button there.
    column->place(Anchor::CENTER, {.bottom = BUTTON_HEIGHT});
    _name = addRibbon(*column)->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE);
    const auto place = column->add<SimpleGroup>();
    // A fixed height keeps both ribbons in place when figures of different size follow each other.
    place->setHeight(FIGURE_HEIGHT);
    _figure = place->add<animation::AnimationContainer>();
    _figure->setScale(FIGURE_SCALE);
    _figure->setUseAnimationBounds(true);
    _figure->center();
    _description = addRibbon(*column)->add<ui::AutoFitTextField>(TEXT_WIDTH, BitmapTextFormats::MEDIUM_30_WHITE);
}

void PetInfoView::initInstance() {
    SimpleGroup::initInstance();
    fill();
}

void PetInfoView::setItemData(const data::ItemData& pet) {
    const auto spell = dic().getSpell(pet.artikulDic()->spell_id());
    if (!spell)
        return;
    _name->setTextProvider(SpellTexts::title(spell->spell_id()));
    _description->setTextProvider(SpellTexts::description(spell->spell_id()));
    const Figure figure = figureOf(*spell);
    // A figure that is already playing is left alone, since setting the same link again would
    // start it from the beginning.
    if (figure.link.empty() || figure.link == _figureLink)
        return;
    // Remembered for the comparison above, at the next call.
    _figureLink = figure.link;
    _figure->setAnimationDicLink(figure.link);
    _figure->play({.state = figure.state, .isLooped = true});
}

} // namespace game::screens
