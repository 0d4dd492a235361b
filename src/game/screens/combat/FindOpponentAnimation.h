#pragma once

#include "toolkit/component/TintImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::screens {

/// Looks up and down for somebody, again and again. Our origin is where it looks from.
class FindOpponentAnimation : public toolkit::SmartDisplayObjectContainer {
public:
    /// It always finishes the look that it has begun.
    void setActive(bool isActive);

protected:
    FindOpponentAnimation() = default;
    void createChildren() override;

private:
    static constexpr double TWEEN_TIME = 0.8;
    static constexpr double TWEEN_DISTANCE = 250;

    void look();

    bool _isActive = false;
    bool _isLooking = false;
    std::shared_ptr<toolkit::TintImage> _upper;
    std::shared_ptr<toolkit::TintImage> _lower;
};

} // namespace game::screens
