#pragma once

#include "display/QuadBatch.h"
#include "game/combat/model/Position.h"

#include <vector>

namespace game::combat {

/// A shining line around the cells of a template. Its origin is the upper left corner of the aimed one.
class TemplateBorder : public display::QuadBatch {
public:
    static constexpr int LINE_THICKNESS = 9;

protected:
    explicit TemplateBorder(std::vector<Position> points) : _points(std::move(points)) {}
    void initInstance() override;

private:
    bool has(int column, int row) const;
    void addLines(int column, int row);
    void addCorners(int column, int row);
    void addCorner(int x, int y, const display::TexturePtr& texture, int quarterTurns);
    void addLine(display::Rectangle area, const display::TexturePtr& texture, bool isFlipped);

    std::vector<Position> _points;
    std::vector<Position> _corners; ///< Where one stands already.
    display::TexturePtr _cornerOuter;
    display::TexturePtr _cornerInner;
    display::TexturePtr _lineVertical;
    display::TexturePtr _lineHorizontal;
};

} // namespace game::combat
