#pragma once

#include "game/animation/AnimationManager.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

#include <map>

namespace game::animation {

/// How an animation is played.
struct PlayOptions {
    std::string state{}; ///< Empty: the first one.
    bool isLooped = false;
    /// Each time that it begins.
    platform::Callback<void()> startCallback{};
    /// At the end of a state that is played once. Without it, the animation leaves the view there.
    platform::Callback<void()> completeCallback{};
};

/// The place of one animation of the dictionary in a layout. Fetches it when it is first needed, and is not ready to be
/// shown before. When it can't be had, the place stays empty, and whoever waits for the end of a state hears of it.
///
///     const auto pointer = add<AnimationContainer>("tutorial_pointer");
///     pointer->play({.isLooped = true});
class AnimationContainer : public toolkit::SmartDisplayObjectContainer {
public:
    void setAnimationKey(const std::string& key);
    /// Lets go of the present one. The next `play` or `prepare` fetches the new one.
    void setAnimationDicLink(const std::string& dicLink);

    /// Where in our own size the animation's origin lies; in the middle at first.
    void setHAlign(toolkit::HorizontalAlign align);
    void setVAlign(toolkit::VerticalAlign align);
    double offsetX() const { return _offset.x; }
    void setOffsetX(double x);
    double offsetY() const { return _offset.y; }
    void setOffsetY(double y);
    /// The middle of what the animation shows lies on our own origin instead.
    void setUseAnimationBounds(bool isUsed);
    void setFlipHorizontally(bool isFlipped) { setScaleX(isFlipped ? -1 : 1); }

    bool playing() const { return _isPlaying; }
    /// The animation is there.
    bool isReady() const { return _animation != nullptr; }
    /// Fetches the animation without playing it. The callback comes when that is done, at once if it is already there.
    void prepare(platform::Callback<void()> preparedCallback = {});
    void play(PlayOptions options = {});
    /// It stands still where it is.
    void pause();
    /// It leaves the view, and is kept.
    void stop();

    /// Colours (ARGB) the particles of one bone, "$p:fire".
    void setParticlesColor(const std::string& particlesName, uint32_t color);

    void prerender() override;

protected:
    explicit AnimationContainer(std::string animationKey = {}) : _animationKey(std::move(animationKey)) {}
    void initInstance() override;
    void destroy() override;
    void handleSizeUpdated() override { placeAnimation(); }

private:
    void request();
    void applyAnimation(const std::string& dicLink, const AnimationPtr& animation);
    void addAndStart();
    void placeAnimation();

    std::string _animationKey;
    std::string _link;
    AnimationPtr _animation;
    bool _isAwaited = false;
    bool _isPlaying = false;
    PlayOptions _options;
    platform::Callback<void()> _preparedCallback;

    toolkit::HorizontalAlign _hAlign = toolkit::HorizontalAlign::CENTER;
    toolkit::VerticalAlign _vAlign = toolkit::VerticalAlign::CENTER;
    display::Point _offset;
    bool _isPlacedByBounds = false;
    display::Rectangle _bounds; ///< Of the pose by which it was placed.
    std::map<std::string, uint32_t> _particlesColors;
};

} // namespace game::animation
