#pragma once

#include "game/animation/AnimationManager.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"
#include "toolkit/textures/TexturesManager.h"

namespace game::combat {

/// The end of a duelist: his picture turns grey and blows away in two layers, in light and mist.
class PlayerDeathAnimationView : public toolkit::SmartDisplayObjectContainer {
public:
    /// The callback comes after a fixed time, whatever is still to be seen then.
    void start(platform::Callback<void()> completeHandler);

protected:
    explicit PlayerDeathAnimationView(toolkit::TexturePtr figure) : _figure(std::move(figure)) {}
    void initInstance() override;
    void destroy() override;

private:
    void applyAnimation(const animation::AnimationPtr& animation);
    void startOverlay();

    toolkit::TexturePtr _figure;
    toolkit::TexturePtr _topMask;
    toolkit::TexturePtr _bottomMask;
    animation::AnimationPtr _overlay;
    bool _isOverlayDue = false;
};

} // namespace game::combat
