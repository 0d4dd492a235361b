#include "game/combat/speech/EmotionView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

namespace {

constexpr double SHORTEST_SECONDS = 0.01;

} // namespace

EmotionView::EmotionView(int emotionId)
    : PointMessageView(std::max(SHORTEST_SECONDS, getParameterNumber("combat.chat_timeout", 3) - FADE_SECONDS)),
      _emotionId(emotionId) {}

void EmotionView::createChildren() {
    PointMessageView::createChildren();
    if (const auto emotion = dic().getEmotion(_emotionId); emotion && !emotion->picture().empty())
        add<toolkit::SmartImage>(ui::textureOfLink(emotion->picture()));
}

} // namespace game::combat
