#pragma once

#include "display/TouchEvent.h"
#include "game/combat/field/CellSelectedIndicator.h"
#include "game/combat/field/CellsManager.h"

namespace game::combat {

/// The player's finger on the field: it drags a stone over its neighbour, or taps one after the other. The stone
/// follows from the first pixel, and its neighbour makes room half-way.
class SwapInput : public platform::Object {
public:
    /// The stone that was moved, and the other one.
    using SwapHandler = platform::Callback<void(Position moved, Position other)>;

    bool isEnabled() const { return _isEnabled; }
    /// While it is not, nothing is chosen.
    void setEnabled(bool isEnabled);

    /// A stone can be dragged only between these two places.
    void setPossibleRegion(Position from, Position to);
    void resetPossibleRegion();

    /// Nothing is chosen any more, and what was dragged is back at its place at once.
    void cancel();

protected:
    /// Touches are those on this layer. The handler for the first touch comes before anything else happens.
    SwapInput(std::shared_ptr<CellsManager> cells, std::shared_ptr<display::Container> layer,
        platform::Callback<void()> touchHandler, SwapHandler swapHandler);
    void initInstance() override;

private:
    void handleTouch(display::TouchEvent& event);
    void begin(const std::shared_ptr<CellView>& cell, display::Point point);
    void move(const std::shared_ptr<CellView>& cell, display::Point point);
    void end(const std::shared_ptr<CellView>& cell);
    void swap(Position moved, Position other);

    void select(const std::shared_ptr<CellView>& cell);
    /// What was dragged stays where it is.
    void deselect();
    void engage(const std::shared_ptr<CellView>& neighbour);
    void sendNeighbourBack();
    void slideNeighbour(display::Point place, double swapProgress);

    std::shared_ptr<CellsManager> _cells;
    std::shared_ptr<display::Container> _layer;
    platform::Callback<void()> _touchHandler;
    SwapHandler _swapHandler;

    bool _isEnabled = false;
    const display::Touch* _touch = nullptr; ///< The one that is followed, to its end.
    display::Point _dragStart;
    display::Rectangle _possibleRegion; ///< For the upper left corner of what is dragged.
    bool _isTap = false;
    std::shared_ptr<CellView> _selected;
    std::shared_ptr<CellView> _selectedBefore; ///< When the touch began.
    std::shared_ptr<CellView> _neighbour;      ///< Has made room for it.
    std::shared_ptr<CellSelectedIndicator> _indicator;
};

} // namespace game::combat
