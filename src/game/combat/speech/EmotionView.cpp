#include "game/combat/speech/EmotionView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

namespace {

constexpr double SHORTEST_SECONDS = 0.01;
constexpr double BESIDE = 420, ABOVE = 90; // So much room it takes where his face is.

} // namespace

EmotionView::EmotionView(int emotionId, bool isLeftPlayer)
    : PointMessageView(std::max(SHORTEST_SECONDS, getParameterNumber("combat.chat_timeout", 3) - FADE_SECONDS)),
      _emotionId(emotionId), _isLeftPlayer(isLeftPlayer) {}

void EmotionView::createChildren() {
    PointMessageView::createChildren();
    const auto emotion = dic().getEmotion(_emotionId);
    if (!emotion || emotion->picture().empty())
        return;
    const auto picture = add<toolkit::SmartImage>(ui::textureOfLink(emotion->picture()));
    picture->margin().setTo(_isLeftPlayer ? 0 : BESIDE, _isLeftPlayer ? BESIDE : 0, 0, ABOVE);
}

} // namespace game::combat
