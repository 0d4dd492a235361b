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
constexpr double LEAST_DRAG = 0.01;
/// No finger rests: what moves less than this was a tap.
constexpr double TAP_LIMIT = 5;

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

void SwapInput::destroy() {
    _layer->removeEventListener(display::TouchEvent::TOUCH, {this, &SwapInput::handleTouch});
    _selected = _selectedBefore = _neighbour = nullptr;
}

void SwapInput::setEnabled(bool isEnabled) {
    _isEnabled = isEnabled;
    _layer->setTouchable(isEnabled);
    if (!isEnabled)
        _touch = nullptr;
}

void SwapInput::setPossibleRegion(Position from, Position to) {
    const Point one = CellView::homeOf(from);
    const Point other = CellView::homeOf(to);
    _possibleRegion = {std::min(one.x, other.x), std::min(one.y, other.y), std::abs(one.x - other.x),
                       std::abs(one.y - other.y)};
}

void SwapInput::resetPossibleRegion() {
    setPossibleRegion({0, 0}, {FieldModel::NUM_COLUMNS - 1, FieldModel::NUM_LINES - 1});
}

void SwapInput::handleTouch(display::TouchEvent& event) {
    auto& touch = event.touch();
    const bool isFollowed = _touch == &touch;
    if (isFollowed && touch.phase == TouchPhase::ENDED)
        _touch = nullptr;
    const auto cell = std::dynamic_pointer_cast<CellView>(touch.target());
    if (!_isEnabled || !cell || cell->isDisposed())
        return;
    const Point point = touch.positionIn(*_layer);
    if (touch.phase == TouchPhase::BEGAN && !_touch) {
        _touch = &touch;
        begin(cell, point);
    } else if (touch.phase == TouchPhase::MOVED && isFollowed) {
        move(cell, point);
    } else if (touch.phase == TouchPhase::ENDED && isFollowed) {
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
    const Point home = cell->home();
    const double x = std::clamp(home.x + point.x - _dragStart.x, _possibleRegion.x, _possibleRegion.right());
    const double y = std::clamp(home.y + point.y - _dragStart.y, _possibleRegion.y, _possibleRegion.bottom());
    const double dx = x - home.x;
    const double dy = y - home.y;
    if (std::abs(dx) < LEAST_DRAG && std::abs(dy) < LEAST_DRAG)
        return;
    _isTap = _isTap && std::max(std::abs(dx), std::abs(dy)) < TAP_LIMIT;

    // It keeps to the row or the column, and goes no further than its neighbour.
    const bool isHorizontal = std::abs(dx) > std::abs(dy);
    const double way = isHorizontal ? dx : dy;
    const double shown = std::clamp(way, -double(CellView::SIZE), double(CellView::SIZE));
    cell->setPosition(home.x + (isHorizontal ? shown : 0), home.y + (isHorizontal ? 0 : shown));
    cell->setSwapProgress(std::abs(shown) / CellView::SIZE);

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
    if (cell == _selected && _neighbour) {
        _swapHandler(cell->position(), _neighbour->position());
        return;
    }
    cell->goHome();
    if (_isTap && before && areNeighbours(before->position(), cell->position()))
        _swapHandler(before->position(), cell->position());
    else if (cell != _selected)
        select(cell);
}

void SwapInput::select(const std::shared_ptr<CellView>& cell) {
    deselect();
    _selected = cell;
    cell->setSelected(true);
    if (!_indicator || _indicator->isDisposed()) // It goes with the stone below which it lies.
        _indicator = platform::create<CellSelectedIndicator>();
    cell->addChildAt(_indicator, 0);
    _indicator->start();
}

void SwapInput::deselect() {
    if (_indicator)
        _indicator->stop();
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
    _neighbour->setSwapProgress(0);
    slideNeighbour(_selected->home(), 1);
    if (_cells->exciteSwap(*_selected, *_neighbour))
        playSound("battle_move_stones");
}

void SwapInput::sendNeighbourBack() {
    if (!_neighbour)
        return;
    playSound("battle_no_shlop");
    _neighbour->setSwapProgress(1);
    slideNeighbour(_neighbour->home(), 0);
    _neighbour = nullptr;
    _cells->clearExcitation();
}

void SwapInput::slideNeighbour(Point place, double swapProgress) {
    _neighbour->setOnTopWhenSwap(false);
    FrameClock::game().removeTweens(_neighbour.get());
    FrameClock::game()
        .tween(_neighbour, NEIGHBOUR_SECONDS)
        .moveTo(place.x, place.y)
        .animate(&CellView::swapProgress, &CellView::setSwapProgress, swapProgress);
}

} // namespace game::combat
