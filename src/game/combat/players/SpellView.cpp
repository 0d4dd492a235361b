#include "game/combat/players/SpellView.h"

#include "game/combat/animation/ManaTeaserController.h"
#include "game/combat/model/CombatSkills.h"
#include "game/data/SkillsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using animation::AnimationContainer;
using toolkit::Anchor;

namespace {

constexpr double SIZE = 70;
constexpr double HEIGHT = 92;
constexpr double IMAGE_SIZE = 68;
constexpr double PRICE_BOTTOM = 5;

constexpr int READY_LAYER = 4;
constexpr int USE_INDICATOR_LAYER = 6;
constexpr int SHINE_LAYER = 15;

} // namespace

void SpellView::initInstance() {
    BaseSpellView::initInstance();
    setSize(SIZE, HEIGHT);
}

void SpellView::createChildren() {
    BaseSpellView::createChildren();
    _price = add<CastSpellUserSkillsPrice>();
    _price->place(Anchor::BOTTOM, {.bottom = PRICE_BOTTOM});

    _picture = add<toolkit::SimpleGroup>();
    _picture->setSize(SIZE, SIZE);
    _picture->place(Anchor::TOP);
    _image = _picture->add<toolkit::SmartImage>();
    _image->center();
    _state = _picture->add<SpellState>();
    _readyAnimation = _picture->add<AnimationContainer>("combat.spell_available");
    _readyAnimation->center().onLayer(READY_LAYER);
    _readyAnimation->prepare();
    _useIndicator = _picture->add<ui::GameImage>("combat.cast_spell");
    _useIndicator->center().onLayer(USE_INDICATOR_LAYER);
}

void SpellView::showView() {
    const auto& model = *spellModel();
    _image->setTexture(ui::textureOfLink(model.spellDic()->small_icon()));
    _image->setSize(IMAGE_SIZE, IMAGE_SIZE);
    _state->init(spellModel());

    const auto level = dic().getSpellLevel(model.spellKey().spell_id(), model.level());
    if (!level)
        return;
    const auto prices = data::SkillsUtils::getPriceForSpellLevel(*level);
    _price->addPrices(prices);
    if (!prices.empty() && prices.front().skillId() == CombatSkills::MANA)
        addManaTeaser();
}

void SpellView::addManaTeaser() {
    const auto shine = _picture->add<PictureShine>(_image);
    shine->place(Anchor::TOP_LEFT, {.left = (SIZE - IMAGE_SIZE) / 2, .top = (SIZE - IMAGE_SIZE) / 2})
        .onLayer(SHINE_LAYER);
    ManaTeaserController::getInstance().registerActivateCallback(whileAlive([this, shine = shine.get()] {
        if (isActiveState())
            shine->start();
    }));
}

void SpellView::playReadyAnimation(double delaySeconds) {
    const platform::Callback<void()> play{this, [this] { _readyAnimation->play(); }};
    if (delaySeconds > 0)
        display::FrameClock::game().delayCall(play, delaySeconds);
    else
        play();
}

} // namespace game::combat
