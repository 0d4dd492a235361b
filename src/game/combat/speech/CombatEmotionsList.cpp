#include "game/combat/speech/CombatEmotionsList.h"

#include "display/FrameClock.h"
#include "game/combat/speech/CombatEmotionPreview.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/TriggersManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/duel.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

namespace game::combat {

using managers::TriggersManager;

namespace {

constexpr double MOST_WIDTH = 320;
constexpr double PADDING = 16;
constexpr double GAP = 10;
constexpr int EMOTIONS_IN_COLUMN = 2;
constexpr double BG_OVERHANG = 14;
constexpr double COOLDOWN_ALPHA = 0.5;

} // namespace

void CombatEmotionsList::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill().center().margin().setTo(-BG_OVERHANG);
    const auto scrollable = add<toolkit::HorizontalScrollableGroup>();
    scrollable->contentPadding().setTo(PADDING);
    _emotionsGroup = platform::create<toolkit::HorizontalGroup>(GAP);
    _emotionsGroup->setIgnoreInvisible(false);
    scrollable->addContentObject(_emotionsGroup);
    addEmotions();
    _emotionsGroup->updateSize();
    scrollable->setWidth(std::min(MOST_WIDTH, _emotionsGroup->width() + 2 * PADDING));
}

void CombatEmotionsList::addEmotions() {
    std::shared_ptr<toolkit::VerticalGroup> column;
    for (const auto& emotion : dic().emotions()) {
        if (!TriggersManager::getInstance().checkRestrictions(emotion->emotion_restrictions()))
            continue;
        if (!column || column->childCount() == EMOTIONS_IN_COLUMN)
            column = _emotionsGroup->add<toolkit::VerticalGroup>(GAP);
        column->add<CombatEmotionPreview>(emotion)->addEventListener(
            CombatEmotionPreview::TRIGGERED, {this, [this, id = emotion->emotion_id()] { send(id); }});
    }
}

void CombatEmotionsList::send(int emotionId) {
    if (_isChatInCooldown)
        return;
    _sent(emotionId);
    _emotionTimeTracker.trackTime();
    startCooldown(_emotionTimeTracker.shouldBeMuted() ? getParameterNumber("combat.chat_block_period", 60)
                                                      : getParameterNumber("combat.chat_timeout", 3));
    dispatchEventWith(CLOSE);
}

void CombatEmotionsList::startCooldown(double seconds) {
    _isChatInCooldown = true;
    _emotionsGroup->setAlpha(COOLDOWN_ALPHA);
    const auto end = [this] {
        _isChatInCooldown = false;
        _emotionsGroup->setAlpha(1);
    };
    display::FrameClock::game().delayCall({this, end}, seconds);
}

} // namespace game::combat
