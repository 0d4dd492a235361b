#include "game/combat/players/PlayerAvatar.h"

#include "display/RenderTexture.h"
#include "game/dictionary/DictionariesManager.h"
#include "platform/Numbers.h"

namespace game::combat {

using platform::toInt;

namespace {

// The mist in which it stands reaches further than the figure.
constexpr double MIST_BELOW_FEET = 80;
constexpr double MIST_BESIDE_FIGURE = 100;

} // namespace

void PlayerAvatar::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(0, 0);
    setTouchable(false);
}

void PlayerAvatar::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    // Nobody waits for it before it is known who comes.
    _figure = platform::create<ui::AnimatedAvatarView>();
}

void PlayerAvatar::destroy() {
    _figure->dispose(); // It may have left us.
    SmartDisplayObjectContainer::destroy();
}

void PlayerAvatar::setAvatar(int avatarId) {
    if (std::exchange(_avatarId, avatarId) == avatarId)
        return;
    if (const auto old = std::exchange(_deathAnimation, nullptr))
        old->removeFromParent(true);
    _figure->reset();
    _figure->setAvatar(dic().getAvatar(avatarId));
    addChild(_figure);
}

void PlayerAvatar::disappearAvatar(platform::Callback<void()> completeHandler) {
    auto bounds = _figure->localBounds();
    if (bounds.isEmpty()) {
        completeHandler();
        return;
    }
    bounds.height += MIST_BELOW_FEET;
    bounds.x -= MIST_BESIDE_FIGURE;
    bounds.width += 2 * MIST_BESIDE_FIGURE;
    // As it stands there at this moment.
    display::RenderTexture picture(toInt(bounds.width), toInt(bounds.height));
    picture.draw(*_figure, display::Matrix::translation(-bounds.x, -bounds.y));
    _deathAnimation = add<PlayerDeathAnimationView>(picture.texture());
    _deathAnimation->setPosition(toInt(_figure->x()) + bounds.x, toInt(_figure->y()) + bounds.y);
    _figure->removeFromParent();
    _deathAnimation->start(std::move(completeHandler));
}

} // namespace game::combat
