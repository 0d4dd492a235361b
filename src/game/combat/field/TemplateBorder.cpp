#include "game/combat/field/TemplateBorder.h"

#include "game/combat/field/CellView.h"
#include "toolkit/textures/TexturesManager.h"
#include "toolkit/utils/ImageUtils.h"

#include <algorithm>

namespace game::combat {

using display::Rectangle;
using toolkit::ImageUtils;
using toolkit::TexturesManager;

namespace {

constexpr const char* PIECES = "test/template/border3.png";
constexpr int CELL = CellView::SIZE;
constexpr int LINE = TemplateBorder::LINE_THICKNESS;
/// All pieces are wider than the line: their glow reaches into the cells.
constexpr int PIECE = 12;
constexpr int GLOW = PIECE - LINE;

display::TexturePtr piece(const char* name, const Rectangle& area) {
    const auto all = TexturesManager::getInstance().getTextureFromEmbeds(PIECES);
    return TexturesManager::getInstance().getTextureFromTexture(std::string(PIECES) + "_" + name, all, area);
}

} // namespace

void TemplateBorder::initInstance() {
    _cornerOuter = piece("outer", {2, 2, PIECE, PIECE});
    _cornerInner = piece("inner", {16, 2, PIECE, PIECE});
    _lineVertical = piece("vertical", {2, 16, PIECE, 8});
    _lineHorizontal = piece("horizontal", {18, 16, 8, PIECE});
    setTouchable(false);
    setBlendMode(display::BlendMode::SCREEN);
    for (const Position point : _points) {
        addLines(point.x, -point.y);
        addCorners(point.x, -point.y);
    }
}

/// Rows count downwards here, as on the screen.
bool TemplateBorder::has(int column, int row) const {
    return std::find(_points.begin(), _points.end(), Position{column, -row}) != _points.end();
}

/// Along each open side; where it ends depends on what stands beyond its corners.
void TemplateBorder::addLines(int column, int row) {
    const int x = column * CELL;
    const int y = row * CELL;
    const auto gap = [](bool isBlocked, bool turns) { return isBlocked ? LINE : turns ? GLOW : 0; };
    for (const int side : {-1, 1}) {
        if (!has(column + side, row)) {
            const int top = gap(has(column + side, row - 1), !has(column, row - 1));
            const int bottom = gap(has(column + side, row + 1), !has(column, row + 1));
            addLine(
                {double(side < 0 ? x - LINE : x + CELL - GLOW), double(y + top), PIECE, double(CELL - top - bottom)},
                _lineVertical, side > 0);
        }
        if (!has(column, row + side)) {
            const int left = gap(has(column - 1, row + side), !has(column - 1, row));
            const int right = gap(has(column + 1, row + side), !has(column + 1, row));
            addLine(
                {double(x + left), double(side < 0 ? y - LINE : y + CELL - GLOW), double(CELL - left - right), PIECE},
                _lineHorizontal, side > 0);
        }
    }
}

/// Inner corners belong to the cell below them.
void TemplateBorder::addCorners(int column, int row) {
    const int left = column * CELL - LINE;
    const int right = column * CELL + CELL - GLOW;
    const int top = row * CELL - LINE;
    const int bottom = row * CELL + CELL - GLOW;
    const bool hasWest = has(column - 1, row), hasEast = has(column + 1, row);
    const bool hasNorth = has(column, row - 1), hasSouth = has(column, row + 1);

    if (has(column - 1, row - 1)) {
        if (!hasWest)
            addCorner(left, top + LINE - GLOW, _cornerInner, 3);
        if (!hasNorth)
            addCorner(left + LINE - GLOW, top, _cornerInner, 1);
    } else if (hasWest == hasNorth) {
        addCorner(left, top, hasWest ? _cornerInner : _cornerOuter, 0);
    }
    if (has(column + 1, row - 1)) {
        if (!hasEast)
            addCorner(right, top + LINE - GLOW, _cornerInner, 2);
        if (!hasNorth)
            addCorner(right - LINE + GLOW, top, _cornerInner, 0);
    } else if (hasEast == hasNorth) {
        addCorner(right, top, hasEast ? _cornerInner : _cornerOuter, 1);
    }
    if (!has(column - 1, row + 1) && !hasWest && !hasSouth)
        addCorner(left, bottom, _cornerOuter, 3);
    if (!has(column + 1, row + 1) && !hasEast && !hasSouth)
        addCorner(right, bottom, _cornerOuter, 2);
}

void TemplateBorder::addCorner(int x, int y, const display::TexturePtr& texture, int quarterTurns) {
    if (std::find(_corners.begin(), _corners.end(), Position{x, y}) != _corners.end())
        return;
    _corners.push_back({x, y});
    const auto image = platform::create<display::Image>(texture);
    ImageUtils::rotateTextureClockwise(*image, quarterTurns);
    image->setPosition(x, y);
    add(*image);
}

void TemplateBorder::addLine(Rectangle area, const display::TexturePtr& texture, bool isFlipped) {
    const auto image = platform::create<display::Image>(texture);
    image->stretch(area.width, area.height);
    if (isFlipped && texture == _lineVertical)
        ImageUtils::flipTextureHorizontally(*image);
    else if (isFlipped)
        ImageUtils::flipTextureVertically(*image);
    image->setPosition(area.x, area.y);
    add(*image);
}

} // namespace game::combat
