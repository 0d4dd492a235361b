#include "game/combat/field/TemplateBackground.h"

#include "display/Gpu.h"
#include "game/combat/field/CellView.h"

#include <cmath>
#include <numbers>

namespace game::combat {

using display::Rectangle;
using display::Vertex;

namespace {

/// Four looks at the same noise, each drifting its own way. `data[0]` are the ways, `data[1]` is the colour.
constexpr std::string_view SHADER = R"(
    void main() {
        vec3 a = at(vec2(uv.x * 0.5 + data[0].x, uv.y * 0.5)).rgb;
        vec3 b = at(vec2(uv.x * 0.5 + data[0].y, 1.0 - uv.y * 0.5)).rgb;
        vec3 c = at(vec2(uv.x * 0.5, uv.y * 0.5 + data[0].z)).rgb;
        vec3 d = at(vec2(1.0 - uv.x * 0.5, uv.y * 0.5 + data[0].w)).rgb;
        gl_FragColor = vec4((a * a + b * b + c * c + d * d) * data[1].rgb, 1.0) * tint.a;
    })";

constexpr std::array SPEEDS{0.084, 0.12, 0.096, 0.138}; ///< Radians a second.
/// The noise covers a whole field.
constexpr double NOISE_CELLS = 6;

} // namespace

void TemplateBackground::initInstance() {
    setTouchable(false);
    setBlendMode(display::BlendMode::ADD);
    _noise = toolkit::TexturesManager::getInstance().getTextureFromEmbeds("test/template/noise512.png");
    _effect.program = &display::Program::get("TEMPLATE_SHADER", SHADER);
    for (int i = 0; i < 3; ++i)
        _effect.data[size_t(4 + i)] = float(_color >> (16 - 8 * i) & 0xFF) / 255;
    for (size_t i = 0; i < _phases.size(); ++i)
        _phases[i] = 0.3 + double(i) * 2 * std::numbers::pi / 5;
    drift(0);
    addEventListener(ENTER_FRAME, {this, [this](platform::Event& event) { drift(*event.data<double>()); }});
}

void TemplateBackground::drift(double seconds) {
    for (size_t i = 0; i < _phases.size(); ++i) {
        _phases[i] += SPEEDS[i] * seconds;
        _effect.data[i] = float(0.25 + 0.25 * std::sin(_phases[i]));
    }
    changed();
}

Rectangle TemplateBackground::bounds(const DisplayObject* target) const {
    Rectangle area{0, 0, CellView::SIZE, CellView::SIZE};
    for (const Position point : _points)
        area = area.united(
            {double(point.x * CellView::SIZE), double(-point.y * CellView::SIZE), CellView::SIZE, CellView::SIZE});
    return matrixTo(target ? target : this).bounds(area);
}

void TemplateBackground::render(display::Painter& painter) {
    if (!_noise)
        return;
    const auto area = bounds(nullptr);
    painter.setEffect(&_effect);
    for (const Position point : _points) {
        const auto corner = [&](int right, int down) {
            const double x = (point.x + right) * CellView::SIZE;
            const double y = (down - point.y) * CellView::SIZE;
            return Vertex{float(x), float(y), float((x - area.x) / CellView::SIZE / NOISE_CELLS),
                float((y - area.y) / CellView::SIZE / NOISE_CELLS)};
        };
        painter.addQuad(_noise->storage().get(), {corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1)});
    }
    painter.setEffect(nullptr);
}

} // namespace game::combat
