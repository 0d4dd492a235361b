#include "game/combat/players/PlayerDeathAnimationView.h"

#include "display/RenderTexture.h"
#include "display/Tween.h"
#include "game/combat/players/DisappearingImage.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/ui/Filters.h"
#include "game/ui/GameImage.h"
#include "platform/Numbers.h"

namespace game::combat {

using animation::AnimationManager;
using animation::AnimationPtr;
using display::FrameClock;
using platform::toInt;
using toolkit::SmartImage;
using toolkit::TexturePtr;

namespace {

constexpr const char* ANIMATION = "combat.death";
constexpr double BOTTOM_ALPHA = 0.5;

double seconds(const char* name, double usual) {
    return getParameterNumber(std::string("combat.death.") + name, usual);
}

TexturePtr inGrey(const TexturePtr& texture) {
    const auto image = platform::create<SmartImage>(texture);
    image->setFilter(ui::FilterConsts::grayScale());
    display::RenderTexture grey(toInt(texture->width()), toInt(texture->height()));
    grey.draw(*image);
    return grey.texture();
}

} // namespace

void PlayerDeathAnimationView::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    _topMask = ui::textureOf("death_animation.mask_top");
    _bottomMask = ui::textureOf("death_animation.mask_bottom");
    if (const auto link = dic().getAnimation(ANIMATION); !link.empty())
        AnimationManager::getInstance().getAnimation(link, {this, &PlayerDeathAnimationView::applyAnimation});
}

void PlayerDeathAnimationView::destroy() {
    _overlay.reset();
    SmartDisplayObjectContainer::destroy();
}

void PlayerDeathAnimationView::start(platform::Callback<void()> completeHandler) {
    const TexturePtr grey = inGrey(_figure);
    const auto bottom = add<DisappearingImage>(grey, _bottomMask);
    bottom->setAlpha(0);
    const auto top = add<DisappearingImage>(grey, _topMask);
    const auto coloured = add<SmartImage>(_figure);

    auto& clock = FrameClock::game();
    clock.tween(coloured, seconds("fade_to_grayscale_duration", 0.27))
        .delay(seconds("fade_to_grayscale_delay", 0))
        .fadeTo(0);
    clock.tween(bottom, seconds("bottom_show_duration", 0.27))
        .delay(seconds("bottom_show_delay", 0))
        .fadeTo(BOTTOM_ALPHA);
    clock.tween(top, seconds("mask_top_duration", 2))
        .delay(seconds("mask_top_delay", 0.37))
        .animate(&DisappearingImage::progress, &DisappearingImage::setProgress, 1);
    clock.tween(bottom, seconds("mask_bottom_duration", 1.734))
        .delay(seconds("mask_bottom_delay", 0.7))
        .animate(&DisappearingImage::progress, &DisappearingImage::setProgress, 1);
    clock.delayCall({this, &PlayerDeathAnimationView::startOverlay}, seconds("overlay_animation_delay", 0.27));
    clock.delayCall({this, [completeHandler] { completeHandler(); }}, seconds("total_duration", 2.5));
}

void PlayerDeathAnimationView::applyAnimation(const AnimationPtr& animation) {
    _overlay = animation;
    if (_isOverlayDue)
        startOverlay();
}

void PlayerDeathAnimationView::startOverlay() {
    _isOverlayDue = true;
    if (!_overlay)
        return;
    const auto view = _overlay->getView();
    view->setPosition(toInt(_figure->width() / 2), toInt(_figure->height() / 2));
    view->setScaleX(-1);
    addChild(view);
    _overlay->start();
}

} // namespace game::combat
