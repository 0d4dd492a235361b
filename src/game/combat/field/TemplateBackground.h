#pragma once

#include "display/DisplayObject.h"
#include "display/Painter.h"
#include "game/combat/model/Position.h"
#include "toolkit/textures/TexturesManager.h"

#include <vector>

namespace game::combat {

/// A glow that drifts through the cells of a template. Its origin is the upper left corner of the aimed one.
class TemplateBackground : public display::DisplayObject {
public:
    display::Rectangle bounds(const DisplayObject* target) const override;
    void render(display::Painter& painter) override;

protected:
    TemplateBackground(std::vector<Position> points, uint32_t color) : _points(std::move(points)), _color(color) {}
    void initInstance() override;

private:
    void drift(double seconds);

    std::vector<Position> _points;
    uint32_t _color;
    toolkit::TexturePtr _noise;
    display::Effect _effect;
    std::array<double, 4> _phases;
};

} // namespace game::combat
