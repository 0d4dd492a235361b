#include "game/combat/speech/CombatEmotionPreview.h"

#include "game/ui/GameImage.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

namespace {

constexpr double SIZE = 64;
constexpr double IMAGE_SCALE = 0.5;

} // namespace

int CombatEmotionPreview::emotionId() const {
    return _emotion->emotion_id();
}

void CombatEmotionPreview::initInstance() {
    ButtonComponent::initInstance();
    setSize(SIZE, SIZE);
}

void CombatEmotionPreview::createChildren() {
    ButtonComponent::createChildren();
    if (_emotion->picture().empty())
        return;
    const auto image = add<toolkit::SmartImage>(ui::textureOfLink(_emotion->picture()));
    image->setScale(IMAGE_SCALE);
    image->center();
}

} // namespace game::combat
