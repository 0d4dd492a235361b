#pragma once

#include "display/FrameClock.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// A sign that something happened: it rises into its place, and after a moment fades or stays until it is hidden. Shown
/// again, it begins anew. Its place is its middle; it takes no room.
class CombatActionView : public toolkit::SmartDisplayObjectContainer {
public:
    /// What follows may begin.
    static constexpr std::string_view COMPLETE = "complete";

    /// How it comes.
    struct Motion {
        double rise; ///< Pixels.
        double appearSeconds;
        double showSeconds; ///< From the beginning until it fades or others go on.
    };
    static constexpr Motion ON_FIELD{30, 0.5, 1.3};
    static constexpr Motion ON_PLAYER{20, 0.3, 1.2};

    /// Whether it goes by itself.
    enum class Stays { FOR_A_MOMENT, UNTIL_HIDDEN };

    void show();
    void hide();
    /// What it covers in its parent.
    display::Rectangle area() const;

protected:
    /// Without a picture it is a mere pause.
    CombatActionView(std::string textureKey, const Motion& motion, Stays stays)
        : _textureKey(std::move(textureKey)), _motion(motion), _stays(stays) {}
    void initInstance() override;
    void createChildren() override;

private:
    void handleShown();
    void handleHidden();

    std::string _textureKey;
    Motion _motion;
    Stays _stays;
    std::shared_ptr<toolkit::SmartImage> _image;
    display::Scheduled _showing;
};

} // namespace game::combat
