#include "display/Filter.h"

#include "display/Gpu.h"

namespace display {

namespace {

constexpr std::string_view COLOR_MATRIX = R"(
    void main() {
        vec4 c = texture2D(t0, uv);
        if (c.a > 0.0) c.rgb /= c.a;
        vec4 r = vec4(dot(data[0], c), dot(data[1], c), dot(data[2], c), dot(data[3], c)) + data[4];
        r = clamp(r, 0.0, 1.0);
        gl_FragColor = vec4(r.rgb * r.a, r.a) * tint.a;
    })";

// Nine steps along data[0].xy, weighted by a bell curve.
constexpr std::string_view BLUR = R"(
    void main() {
        vec2 s = data[0].xy;
        vec4 c = texture2D(t0, uv) * 0.2042;
        c += (texture2D(t0, uv + s) + texture2D(t0, uv - s)) * 0.1802;
        c += (texture2D(t0, uv + 2.0 * s) + texture2D(t0, uv - 2.0 * s)) * 0.1238;
        c += (texture2D(t0, uv + 3.0 * s) + texture2D(t0, uv - 3.0 * s)) * 0.0663;
        c += (texture2D(t0, uv + 4.0 * s) + texture2D(t0, uv - 4.0 * s)) * 0.0276;
        gl_FragColor = c * tint.a;
    })";

void drawPicture(Painter& painter, const TexturePtr& picture, const Rectangle& area) {
    const auto corner = [&](double u, double v) {
        return Vertex{float(area.x + u * area.width), float(area.y + v * area.height), float(u), float(v)};
    };
    painter.keep(picture);
    painter.addQuad(picture->storage().get(), {corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1)});
}

} // namespace

void StillFilter::draw(Painter& painter, const TexturePtr& picture, const Rectangle& area) {
    drawPicture(painter, picture, area);
}

ColorMatrixFilter::ColorMatrixFilter(const Rows& rows) {
    _effect.program = &Program::get("color matrix", COLOR_MATRIX);
    for (size_t row = 0; row < 4; ++row) {
        for (size_t column = 0; column < 4; ++column)
            _effect.data[row * 4 + column] = float(rows[row * 5 + column]);
        _effect.data[16 + row] = float(rows[row * 5 + 4] / 255);
    }
}

void ColorMatrixFilter::draw(Painter& painter, const TexturePtr& picture, const Rectangle& area) {
    painter.setEffect(&_effect);
    drawPicture(painter, picture, area);
    painter.setEffect(nullptr);
}

double BlurFilter::margin() const { return 4 * std::max(_blurX, _blurY); }

void BlurFilter::draw(Painter& painter, const TexturePtr& picture, const Rectangle& area) {
    TexturePtr source = picture;
    Effect effect{&Program::get("blur", BLUR), {}, {}};
    const auto& full = *picture->storage();
    const int width = std::max(1, int(full.width() * _resolution));
    const int height = std::max(1, int(full.height() * _resolution));
    // One pass along each axis that is smeared; the last goes straight to the painter's target.
    const bool isBoth = _blurX > 0 && _blurY > 0;
    if (isBoth) {
        auto storage = std::make_shared<TextureStorage>(width, height, TextureStorage::Options{});
        storage->makeDrawable();
        effect.data[0] = float(_blurX / area.width);
        painter.begin({storage.get(), width, height, {0, 0, double(width), double(height)}, area});
        painter.setEffect(&effect);
        drawPicture(painter, source, area);
        painter.end();
        source = std::make_shared<Texture>(std::move(storage));
    }
    effect.data[0] = isBoth ? 0 : float(_blurX / area.width);
    effect.data[1] = float(_blurY / area.height);
    painter.setEffect(&effect);
    drawPicture(painter, source, area);
    painter.setEffect(nullptr);
}

} // namespace display
