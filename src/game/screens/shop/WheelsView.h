#pragma once

#include "display/FrameClock.h"
#include "game/screens/shop/Wheel.h"

#include <array>

namespace game::screens {

/// The three wheels of fortune. They start together, and stop one after the other on what the server has drawn.
class WheelsView : public toolkit::SmartDisplayObjectContainer {
public:
    /// All rest again.
    static constexpr std::string_view COMPLETE = "complete";

    /// Symbols that the wheels don't have are told as results too, but nothing turns for them.
    void showCombination(std::vector<int> itemIds);

protected:
    WheelsView() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void handleChange();
    void stopNextWheel();

    std::shared_ptr<const SymbolStrip> _strip;
    std::array<std::shared_ptr<Wheel>, 3> _wheels;
    std::vector<int> _targets; ///< Wheel by wheel.
    size_t _stoppedCount = 0;
    display::Scheduled _nextStop;
};

} // namespace game::screens
