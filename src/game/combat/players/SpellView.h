#pragma once

#include "game/animation/AnimationContainer.h"
#include "game/combat/players/BaseSpellView.h"
#include "game/combat/players/CastSpellUserSkillsPrice.h"
#include "game/combat/players/PictureShine.h"
#include "game/combat/players/SpellState.h"
#include "game/ui/GameImage.h"

namespace game::combat {

/// The button of a spell: its picture, its price, and why it can't be cast.
class SpellView : public BaseSpellView {
public:
    const std::shared_ptr<toolkit::SmartImage>& spellImage() const { return _image; }
    /// That it can be cast again.
    void playReadyAnimation(double delaySeconds);

protected:
    SpellView() = default;
    void initInstance() override;
    void createChildren() override;
    void showView() override;
    void setUseIndicatorVisible(bool isVisible) override { _useIndicator->setVisible(isVisible); }

private:
    void addManaTeaser();

    std::shared_ptr<toolkit::SimpleGroup> _picture;
    std::shared_ptr<toolkit::SmartImage> _image;
    std::shared_ptr<SpellState> _state;
    std::shared_ptr<animation::AnimationContainer> _readyAnimation;
    std::shared_ptr<ui::GameImage> _useIndicator;
    std::shared_ptr<CastSpellUserSkillsPrice> _price;
};

} // namespace game::combat
