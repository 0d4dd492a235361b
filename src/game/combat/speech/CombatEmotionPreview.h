#pragma once

#include "toolkit/buttons/ButtonComponent.h"

namespace proto::main::dictionaryData {
class Emotion;
}

namespace game::combat {

/// An emotion that the player can choose.
class CombatEmotionPreview : public toolkit::ButtonComponent {
public:
    int emotionId() const;

protected:
    explicit CombatEmotionPreview(std::shared_ptr<const proto::main::dictionaryData::Emotion> emotion)
        : _emotion(std::move(emotion)) {}
    void initInstance() override;
    void createChildren() override;

private:
    std::shared_ptr<const proto::main::dictionaryData::Emotion> _emotion;
};

} // namespace game::combat
