#include "display/Filter.h"

#include "display/Gpu.h"

namespace display {

namespace {

constexpr double BLUR_REACH = 4;

constexpr std::string_view COLOR_MATRIX = R"(
    void main() {
        vec4 c = at(uv);
        if (c.a > 0.0) c.rgb /= c.a;
        vec4 r = vec4(dot(data[0], c), dot(data[1], c), dot(data[2], c), dot(data[3], c)) + data[4];
        r = clamp(r, 0.0, 1.0);
        gl_FragColor = vec4(r.rgb * r.a, r.a) * tint.a;
    })";

// Along data[0].xy, data[0].z steps to both sides, weighted by a bell curve.
constexpr std::string_view BLUR = R"(
    void main() {
        vec4 c = at(uv);
        float sum = 1.0;
        for (int i = 1; i <= 16; ++i) {
            float place = float(i);
            if (place > data[0].z) break;
            float weight = exp(-place * place * data[0].w);
            c += (at(uv + place * data[0].xy) + at(uv - place * data[0].xy)) * weight;
            sum += 2.0 * weight;
        }
        gl_FragColor = c / sum * tint.a;
    })";

Effect blurAlong(double blur, double length, int pixels, bool isAcross) {
    constexpr double MOST_STEPS = 16;
    const double reach =
        BLUR_REACH * blur * pixels / length; // In pixels of the picture: a step is one, if that will do.
    const double step = std::max(1.0, reach / MOST_STEPS);
    const double steps = reach / step;
    Effect effect{&Program::get("blur", BLUR), {}, {}};
    effect.data[isAcross ? 0 : 1] = float(step / pixels);
    effect.data[2] = float(steps);
    effect.data[3] = float(steps > 0 ? 3 / (steps * steps) : 0); // Nearly nothing is left at the end.
    return effect;
}

void drawPicture(Painter& painter, const TexturePtr& picture, const Rectangle& area) {
    painter.keep(picture);
    painter.addPatch(picture->storage().get(), Patch::over(area));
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

double BlurFilter::margin() const {
    return BLUR_REACH * std::max(_blurX, _blurY);
}

void BlurFilter::draw(Painter& painter, const TexturePtr& picture, const Rectangle& area) {
    TexturePtr source = picture;
    const int width = picture->storage()->width();
    const int height = picture->storage()->height();
    const auto across = blurAlong(_blurX, area.width, width, true);
    const auto down = blurAlong(_blurY, area.height, height, false);
    const auto smear = [&](const Effect& effect) {
        const auto storage = painter.borrowPicture(width, height);
        painter.begin({storage.get(), width, height, {0, 0, double(width), double(height)}, area});
        painter.setEffect(&effect);
        drawPicture(painter, source, area);
        painter.end();
        source = std::make_shared<Texture>(storage);
    };
    // One pass along each axis that is smeared; the last goes straight to the painter's target. A coarse picture is
    // enlarged only when it is done: there are fewer pixels to smear.
    if (_blurX > 0 && _blurY > 0)
        smear(across);
    const Effect& last = _blurY > 0 ? down : across;
    const bool isCoarse = _resolution < 1;
    if (isCoarse)
        smear(last);
    painter.setEffect(isCoarse ? nullptr : &last);
    drawPicture(painter, source, area);
    painter.setEffect(nullptr);
}

} // namespace display
