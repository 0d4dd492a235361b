#include "game/combat/field/SwapInput.h"

#include "display/Tween.h"
#include "game/audio/SoundsManager.h"

#include <algorithm>
#include <cmath>

namespace game::combat {

using audio::SoundsManager;
using display::FrameClock;
using display::Point;
using display::TouchPhase;

namespace {

constexpr double NEIGHBOUR_SECONDS = 0.2;
/// No finger rests: what moves less than a millimetre was a tap.
constexpr double TAP_LIMIT = 14;

bool areNeighbours(Position one, Position other) {
    return std::abs(one.x - other.x) + std::abs(one.y - other.y) == 1;
}

void playSound(const char* soundKey) {
    SoundsManager::getInstance().playSoundEffect(soundKey);
}

} // namespace

SwapInput::SwapInput(std::shared_ptr<CellsManager> cells, std::shared_ptr<display::Container> layer,
    platform::Callback<void()> touchHandler, SwapHandler swapHandler)
    : _cells(std::move(cells)), _layer(std::move(layer)), _touchHandler(std::move(touchHandler)),
      _swapHandler(std::move(swapHandler)) {}

void SwapInput::initInstance() {
    resetPossibleRegion();
    _layer->setTouchable(false);
    _layer->addEventListener(display::TouchEvent::TOUCH, {this, &SwapInput::handleTouch});
}

void SwapInput::setEnabled(bool isEnabled) {
    _isEnabled = isEnabled;
    _layer->setTouchable(isEnabled);
    if (!isEnabled)
        cancel();
}

void SwapInput::setPossibleRegion(Position from, Position to) {
    const Point one = CellView::homeOf(from);
    const Point other = CellView::homeOf(to);
    _possibleRegion = {
        std::min(one.x, other.x), std::min(one.y, other.y), std::abs(one.x - other.x), std::abs(one.y - other.y)};
}

void SwapInput::resetPossibleRegion() {
    setPossibleRegion({0, 0}, {FieldModel::NUM_COLUMNS - 1, FieldModel::NUM_LINES - 1});
}

void SwapInput::handleTouch(display::TouchEvent& event) {
    const auto& touch = event.touch();
    const auto cell = std::dynamic_pointer_cast<CellView>(touch.target());
    if (_touch != &touch) {
        if (_touch) // Nobody has told of its end.
            cancel();
        if (_isEnabled && cell && touch.phase == TouchPhase::BEGAN && !touch.isCancelled) {
            _touch = &touch;
            begin(cell, touch.positionIn(*_layer));
        }
    } else if (touch.isCancelled || !cell || cell->isDisposed()) {
        cancel(); // The program has gone to the background, say: no finger has decided anything.
    } else if (touch.phase == TouchPhase::MOVED) {
        move(cell, touch.positionIn(*_layer));
    } else if (touch.phase == TouchPhase::ENDED) {
        _touch = nullptr;
        end(cell);
    }
}

void SwapInput::begin(const std::shared_ptr<CellView>& cell, Point point) {
    playSound("battle_touch_stone");
    _touchHandler();
    _dragStart = point;
    _selectedBefore = _selected;
    _isTap = true;
    _layer->addChild(cell);
}

void SwapInput::move(const std::shared_ptr<CellView>& cell, Point point) {
    if (cell != _selected)
        select(cell);
    _isTap = _isTap && std::max(std::abs(point.x - _dragStart.x), std::abs(point.y - _dragStart.y)) < TAP_LIMIT;
    const Point home = cell->home();
    const double x = std::clamp(home.x + point.x - _dragStart.x, _possibleRegion.x, _possibleRegion.right());
    const double y = std::clamp(home.y + point.y - _dragStart.y, _possibleRegion.y, _possibleRegion.bottom());
    const double dx = x - home.x;
    const double dy = y - home.y;

    // It keeps to the row or the column, and goes no further than its neighbour.
    const bool isHorizontal = std::abs(dx) > std::abs(dy);
    const double way = isHorizontal ? dx : dy;
    const double shown = std::clamp(way, -double(CellView::SIZE), double(CellView::SIZE));
    cell->setPosition(home.x + (isHorizontal ? shown : 0), home.y + (isHorizontal ? 0 : shown));
    cell->setSwapProgress(cell->distanceFromHome());

    if (std::abs(way) < CellView::HALF_SIZE) {
        sendNeighbourBack();
        return;
    }
    const int step = way > 0 ? 1 : -1;
    const Position place = cell->position();
    const auto target =
        _cells->getCellView(isHorizontal ? Position{place.x + step, place.y} : Position{place.x, place.y - step});
    if (_neighbour && _neighbour != target)
        sendNeighbourBack();
    else if (!_neighbour && target)
        engage(target);
}

void SwapInput::end(const std::shared_ptr<CellView>& cell) {
    playSound("battle_release_stone");
    const auto before = std::exchange(_selectedBefore, nullptr);
    if (_neighbour) {
        swap(cell->position(), _neighbour->position());
        return;
    }
    cell->goHome();
    if (_isTap && before && areNeighbours(before->position(), cell->position()))
        swap(before->position(), cell->position());
    else if (cell != _selected)
        select(cell);
}

/// It begins where the finger has left the stones.
void SwapInput::swap(Position moved, Position other) {
    deselect();
    _swapHandler(moved, other);
}

void SwapInput::select(const std::shared_ptr<CellView>& cell) {
    deselect();
    _selected = cell;
    FrameClock::game().removeTweens(cell.get()); // It may still be making room for the one before.
    cell->setSelected(true);
    if (!_indicator || _indicator->isDisposed()) // It goes with the stone below which it lies.
        _indicator = platform::create<CellSelectedIndicator>();
    cell->addChildAt(_indicator, 0);
    _indicator->start();
}

void SwapInput::deselect() {
    if (_indicator)
        _indicator->stop();
    if (_neighbour)
        _cells->clearExcitation();
    for (const auto& cell : {std::exchange(_selected, nullptr), std::exchange(_neighbour, nullptr)})
        if (cell && !cell->isDisposed())
            cell->setSelected(false);
}

void SwapInput::cancel() {
    _touch = nullptr;
    for (const auto& cell : {_selected, _neighbour})
        if (cell && !cell->isDisposed())
            cell->goHome();
    deselect();
}

void SwapInput::engage(const std::shared_ptr<CellView>& neighbour) {
    _neighbour = neighbour;
    slideNeighbour(_selected->home(), 1);
    if (_cells->exciteSwap(*_selected, *_neighbour))
        playSound("battle_move_stones");
}

void SwapInput::sendNeighbourBack() {
    if (!_neighbour)
        return;
    playSound("battle_no_shlop");
    slideNeighbour(_neighbour->home(), 0);
    _neighbour = nullptr;
    _cells->clearExcitation();
}

void SwapInput::slideNeighbour(Point place, double swapProgress) {
    _neighbour->setOnTopWhenSwap(false);
    _neighbour->setSwapProgress(_neighbour->distanceFromHome()); // The finger may tremble half-way.
    FrameClock::game().removeTweens(_neighbour.get());
    FrameClock::game()
        .tween(_neighbour, NEIGHBOUR_SECONDS)
        .moveTo(place.x, place.y)
        .animate(&CellView::swapProgress, &CellView::setSwapProgress, swapProgress);
}

} // namespace game::combat
