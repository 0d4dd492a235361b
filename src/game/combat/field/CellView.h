#pragma once

#include "game/combat/field/CellSkin.h"
#include "game/combat/model/Position.h"

namespace game::combat {

/// One stone of the field. Its owner moves it; a touch anywhere in its square is its own.
class CellView : public toolkit::SmartDisplayObjectContainer {
public:
    static constexpr int SIZE = 70;
    static constexpr int HALF_SIZE = SIZE / 2;
    /// The duel is shown larger than it is laid out, and its pictures are painted as large as they are shown.
    static constexpr double PICTURE_SCALE = 1 / 1.4;
    /// How long a stone that becomes another one waits, and how long it fades then.
    static constexpr double REDRAW_SECONDS = 0.2;

    /// Where a cell rests on the field.
    static display::Point homeOf(Position place) { return {double(SIZE * place.x), double(SIZE * (5 - place.y))}; }
    /// Of a kind of cells, 0xRRGGBB.
    static uint32_t colorOf(int cellId);

    int cellId() const { return _cellId; }
    Position position() const { return _position; }
    /// From now on it belongs there; it does not move yet.
    void takePosition(Position position) { _position = position; }
    display::Point home() const { return homeOf(_position); }
    void goHome();
    /// In cells.
    double distanceFromHome() const;

    void setSelected(bool isSelected);
    /// Marked: a swap or a spell would take it.
    bool canAction() const { return _canAction; }
    void setCanAction(bool canAction);

    /// While two stones pass each other, the upper one grows half-way and the lower one shrinks.
    void setOnTopWhenSwap(bool isOnTop) { _isOnTopWhenSwap = isOnTop; }
    double swapProgress() const { return _swapProgress; }
    void setSwapProgress(double progress);

    /// Becomes another stone: the old one fades, and the new one appears below it.
    void redrawTo(int cellId);
    /// The same at once.
    void becomeAtOnce(int cellId);

    std::string toString() const;
    DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;

protected:
    CellView(int cellId, Position position) : _cellId(cellId), _position(position) {}
    void createChildren() override;

private:
    void addSkin(int index);

    int _cellId;
    Position _position;
    std::shared_ptr<CellSkin> _skin;
    bool _canAction = false;
    bool _isOnTopWhenSwap = false;
    double _swapProgress = 0;
};

} // namespace game::combat
