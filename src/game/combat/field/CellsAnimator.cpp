#include "game/combat/field/CellsAnimator.h"

#include "corelib/Logger.h"
#include "display/Tween.h"
#include "game/audio/SoundsManager.h"
#include "game/combat/CombatResources.h"
#include "game/combat/field/CombatProjectilesHelper.h"

#include <algorithm>
#include <cmath>

namespace game::combat {

using audio::SoundsManager;
using display::FrameClock;
using display::TransitionFunctions;

namespace {

constexpr double TIME_FOR_SWAP = 0.25;
constexpr double DELAY_FOR_POP = 0.3;
/// Until what a burst stone brings has reached the players.
constexpr double DELAY_FOR_POP_CHANGES = 0.8;
constexpr double DELAY_FOR_CHANGED_CELLS = 0.8;
constexpr double DELAY_FOR_UPDATE = 0.1;
constexpr double TIME_FOR_UPDATE_COMMON = 0.1;
constexpr double TIME_FOR_UPDATE_PER_LINE = 0.05;
constexpr double DELAY_FOR_UPDATE_PER_LINE = 0.03;
constexpr double TIME_FOR_DROP_OUT = 0.4;

constexpr int HIGHEST_POP_SOUND = 7;
constexpr int FIELD_HEIGHT = CellView::SIZE * FieldModel::NUM_LINES;

void playSound(const std::string& soundKey) {
    if (!soundKey.empty()) // Not every kind of stones has one.
        SoundsManager::getInstance().playSoundEffect(soundKey);
}

} // namespace

double CellsAnimator::dropIn(const FieldModel& field) {
    for (const auto& cell : _cells->init(field)) {
        const auto home = cell->home();
        cell->setPosition(home.x, home.y - FIELD_HEIGHT);
        _appearLayer->addChild(cell);
    }
    return moveCellsToTheirPositions();
}

double CellsAnimator::dropOut() {
    double seconds = 0;
    for (const auto& cell : _cells->getCellViews()) {
        const double delay = DELAY_FOR_UPDATE_PER_LINE * cell->position().y;
        FrameClock::game().removeTweens(cell.get());
        _appearLayer->addChild(cell);
        FrameClock::game()
            .tween(cell, TIME_FOR_DROP_OUT, TransitionFunctions::quadIn)
            .delay(delay)
            .moveTo(cell->home().x, cell->home().y + FIELD_HEIGHT)
            .onComplete({cell.get(), [cell = cell.get()] { cell->removeFromParent(true); }});
        seconds = std::max(seconds, delay + TIME_FOR_DROP_OUT);
    }
    return seconds;
}

/// Each column begins at its lowest gap, every stone a little after the one below it: none runs into another.
double CellsAnimator::moveCellsToTheirPositions() {
    double seconds = 0;
    for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x) {
        int lowestLine = -1;
        for (int y = 0; y < FieldModel::NUM_LINES; ++y) {
            const auto cell = _cells->getCellView({x, y});
            if (!cell)
                continue;
            const auto home = cell->home();
            cell->setX(home.x);
            if (!cell->parent())
                _activeLayer->addChild(cell);
            if (cell->y() == home.y)
                continue;
            if (lowestLine < 0)
                lowestLine = y;
            const double lines = std::abs(home.y - cell->y()) / CellView::SIZE;
            const double time = TIME_FOR_UPDATE_COMMON + TIME_FOR_UPDATE_PER_LINE * lines;
            const double delay = DELAY_FOR_UPDATE_PER_LINE * (y - lowestLine);
            FrameClock::game()
                .tween(cell, time, TransitionFunctions::quadIn)
                .delay(delay)
                .moveTo(home.x, home.y)
                .onComplete(whileAlive([this, cell = std::weak_ptr(cell)] {
                    if (const auto landed = cell.lock())
                        _activeLayer->addChild(landed);
                }));
            seconds = std::max(seconds, delay + time);
        }
    }
    if (seconds == 0)
        return 0;
    playSound("flight");
    return seconds + DELAY_FOR_UPDATE;
}

/// Both move to the places that they hold by now.
void CellsAnimator::exchange(const std::shared_ptr<CellView>& upper, const std::shared_ptr<CellView>& lower,
    double seconds, double swapProgress) {
    _activeLayer->addChild(upper);
    upper->setOnTopWhenSwap(true);
    lower->setOnTopWhenSwap(false);
    for (const auto& cell : {upper, lower}) {
        FrameClock::game().removeTweens(cell.get());
        const double left = cell->distanceFromHome();
        cell->setSwapProgress(swapProgress == 1 ? 1 - left : left);
        FrameClock::game()
            .tween(cell, seconds)
            .moveTo(cell->home().x, cell->home().y)
            .animate(&CellView::swapProgress, &CellView::setSwapProgress, swapProgress);
    }
}

double CellsAnimator::swap(Position moved, Position other) {
    const auto upper = _cells->getCellView(moved);
    const auto lower = _cells->getCellView(other);
    if (!upper || !lower) {
        corelib::Logger::logError(this, "No stones to swap at", moved, other);
        return 0;
    }
    playSound("swap");
    _cells->exchange(*upper, *lower);
    _cells->logCellsMatrix("after swap");
    _lastSwap = {upper, lower, other, moved};

    // A finger may have brought them part of the way, or all of it.
    const double way = std::max(upper->distanceFromHome(), lower->distanceFromHome());
    if (way == 0)
        return 0;
    exchange(upper, lower, TIME_FOR_SWAP * way, 1);
    return TIME_FOR_SWAP * way + DELAY_FOR_UPDATE;
}

double CellsAnimator::returnSwap() {
    const auto upper = _lastSwap.moved.lock();
    const auto lower = _lastSwap.other.lock();
    // The field may have changed since.
    if (!upper || !lower || _cells->getCellView(_lastSwap.movedTo) != upper ||
        _cells->getCellView(_lastSwap.otherTo) != lower)
        return 0;
    playSound("battle_no_shlop");
    _cells->exchange(*upper, *lower);
    _cells->logCellsMatrix("after return  swap");
    exchange(upper, lower, TIME_FOR_SWAP, 0);
    return TIME_FOR_SWAP + DELAY_FOR_UPDATE;
}

double CellsAnimator::pop(const FieldPops& action) {
    playSound("battle_skhlop" + std::to_string(std::min(action.wave, HIGHEST_POP_SOUND)));
    double seconds = DELAY_FOR_POP;
    for (const auto& [popped, step] : action.pops) {
        std::vector<std::shared_ptr<CellView>> cells;
        for (const auto& message : popped->positions()) {
            const Position place = Position::of(message);
            const auto cell = _cells->getCellView(place);
            if (!cell) {
                corelib::Logger::logError(this, "No stone to pop at", place);
                _cells->logCellsMatrix("after pop error");
                continue;
            }
            _cells->freeCellView(*cell);
            cells.push_back(cell);
        }
        playSound(CombatResources::getInstance().getCellSoundName(popped->cell().cell_id()));
        // No stone falls onto one that still has to burst.
        seconds = std::max(seconds, CombatProjectilesHelper::POP_DELAY * double(cells.size()));
        CombatProjectilesHelper::processPop(std::move(cells), popped->player_changes(), _destroyEffectLayer);
        _popSteps.push_back(step);
    }
    FrameClock::game().delayCall(
        {this, [this, count = action.pops.size()] { completePops(count); }}, DELAY_FOR_POP_CHANGES);
    _cells->logCellsMatrix("after pop");
    _cells->updateCellPositionsAfterPop();
    _cells->logCellsMatrix("after update positions");
    return seconds;
}

double CellsAnimator::addCells(const proto::combat::fieldChanges::fieldAction::CellsAdded& added) {
    // The new stones of all columns come as one block from just above the field.
    int lowestLine = FieldModel::NUM_LINES;
    for (const auto& cell : added.cells())
        lowestLine = std::min(lowestLine, std::max(cell.pos().y(), 0));
    for (const auto& message : added.cells()) {
        const Position place = Position::of(message.pos());
        if (!FieldModel::contains(place)) {
            corelib::Logger::logError(this, "No place for a stone at", place);
            continue;
        }
        if (const auto former = _cells->getCellView(place)) {
            corelib::Logger::logError(this, "A stone comes to the place of another one", place);
            former->removeFromParent(true);
        }
        const auto cell = _cells->createCellView(message.cell().cell_id(), place);
        cell->setPosition(cell->home().x, -CellView::SIZE * (place.y - lowestLine + 1));
        _appearLayer->addChild(cell);
    }
    _cells->logCellsMatrix("after add");
    return moveCellsToTheirPositions();
}

double CellsAnimator::changeCells(const proto::combat::fieldChanges::fieldAction::CellsChanged& changed) {
    for (const auto& place : changed.positions())
        if (const auto cell = _cells->getCellView(Position::of(place)))
            cell->redrawTo(changed.target_cell().cell_id());
    _cells->logCellsMatrix("after change");
    return DELAY_FOR_CHANGED_CELLS;
}

void CellsAnimator::completePops(size_t count) {
    // A step that is completed may have more to be shown.
    const auto end = _popSteps.begin() + std::ptrdiff_t(std::min(count, _popSteps.size()));
    const std::vector<PlaybackStep> steps(_popSteps.begin(), end);
    _popSteps.erase(_popSteps.begin(), end);
    for (const auto& step : steps)
        step.complete();
}

void CellsAnimator::finish() {
    for (const auto& cell : _cells->getCellViews()) {
        if (cell->isDisposed()) { // It has fallen out, and those that come in its place have not begun to fall.
            _cells->freeCellView(*cell);
            continue;
        }
        cell->goHome();
        if (cell->parent() != _activeLayer.get())
            _activeLayer->addChild(cell);
    }
    completePops(_popSteps.size());
}

void CellsAnimator::settle(const FieldModel& field) {
    for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
        for (int y = 0; y < FieldModel::NUM_LINES; ++y) {
            const int cellId = field.cellId({x, y});
            auto cell = _cells->getCellView({x, y});
            if (cellId == (cell ? cell->cellId() : 0))
                continue;
            _lastSwap = {};
            if (!cellId) {
                _cells->freeCellView(*cell);
                cell->removeFromParent(true);
            } else if (cell) {
                cell->becomeAtOnce(cellId);
            } else {
                cell = _cells->createCellView(cellId, {x, y});
                cell->goHome();
                _activeLayer->addChild(cell);
            }
        }
}

} // namespace game::combat
