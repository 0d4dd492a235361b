#include "sandbox/content/paint/Mask.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace sandbox::content {

namespace {

constexpr float FAR = 1e9f;

/// Squared distances along one line to the nearest parabola (Felzenszwalb and Huttenlocher).
void transform(const std::vector<float>& f, std::vector<float>& d, std::vector<int>& v, std::vector<float>& z, int n) {
    int k = 0;
    v[0] = 0;
    z[0] = -FAR * FAR;
    z[1] = FAR * FAR;
    const auto at = [&f](int i) { return f[size_t(i)]; };
    for (int q = 1; q < n; ++q) {
        const auto meet = [&](int p) { return ((at(q) + float(q * q)) - (at(p) + float(p * p))) / float(2 * (q - p)); };
        float s = meet(v[size_t(k)]);
        while (s <= z[size_t(k)])
            s = meet(v[size_t(--k)]);
        v[size_t(++k)] = q;
        z[size_t(k)] = s;
        z[size_t(k) + 1] = FAR * FAR;
    }
    k = 0;
    for (int q = 0; q < n; ++q) {
        while (z[size_t(k) + 1] < float(q))
            ++k;
        const int p = v[size_t(k)];
        d[size_t(q)] = float((q - p) * (q - p)) + at(p);
    }
}

/// Distances to the pixels outside the shape.
Mask distances(const Mask& shape) {
    const int width = shape.width();
    const int height = shape.height();
    Mask result(width, height);
    const size_t longest = size_t(std::max(width, height)) + 1;
    std::vector<float> f(longest), d(longest), z(longest + 1);
    std::vector<int> v(longest);
    for (int x = 0; x < width; ++x) {
        for (int y = 0; y < height; ++y) {
            // An edge that crosses the pixel lies that much nearer.
            const float cover = shape.at(x, y);
            f[size_t(y)] = cover >= 0.999f ? FAR : cover * cover;
        }
        transform(f, d, v, z, height);
        for (int y = 0; y < height; ++y)
            result.at(x, y) = d[size_t(y)];
    }
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x)
            f[size_t(x)] = result.at(x, y);
        transform(f, d, v, z, width);
        for (int x = 0; x < width; ++x)
            result.at(x, y) = std::sqrt(std::min(d[size_t(x)], FAR));
    }
    return result;
}

void blurLine(const float* from, float* to, int count, int stride, int radius) {
    float sum = 0;
    const auto value = [&](int i) { return from[size_t(std::clamp(i, 0, count - 1)) * size_t(stride)]; };
    for (int i = -radius; i <= radius; ++i)
        sum += value(i);
    for (int i = 0; i < count; ++i) {
        to[size_t(i) * size_t(stride)] = sum / float(2 * radius + 1);
        sum += value(i + radius + 1) - value(i - radius);
    }
}

} // namespace

Mask Mask::drawn(int width, int height, const std::function<void(cairo_t*)>& paint) {
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, width, height);
    cairo_t* cairo = cairo_create(surface);
    cairo_set_source_rgba(cairo, 1, 1, 1, 1);
    paint(cairo);
    cairo_destroy(cairo);
    cairo_surface_flush(surface);
    Mask result(width, height);
    const int stride = cairo_image_surface_get_stride(surface);
    const unsigned char* bytes = cairo_image_surface_get_data(surface);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            result.at(x, y) = float(bytes[y * stride + x]) / 255;
    cairo_surface_destroy(surface);
    return result;
}

float Mask::near(int x, int y) const {
    return at(std::clamp(x, 0, _width - 1), std::clamp(y, 0, _height - 1));
}

Mask Mask::blurred(float radius) const {
    // Three boxes one after another come close to a bell.
    const int box = int(std::lround(radius * 0.58f));
    if (box < 1)
        return *this;
    Mask result = *this;
    Mask other(_width, _height);
    for (int pass = 0; pass < 3; ++pass) {
        for (int y = 0; y < _height; ++y)
            blurLine(&result.at(0, y), &other.at(0, y), _width, 1, box);
        for (int x = 0; x < _width; ++x)
            blurLine(&other.at(x, 0), &result.at(x, 0), _height, _width, box);
    }
    return result;
}

Mask Mask::depth() const {
    return distances(*this);
}

Mask Mask::grown(float pixels) const {
    if (pixels < 0)
        return inverted().grown(-pixels).inverted();
    Mask result = distances(inverted());
    for (float& value : result._values)
        value = std::clamp(pixels + 1 - value, 0.0f, 1.0f);
    return result;
}

Mask Mask::closed(float pixels) const {
    const Mask wide = grown(pixels / 2);
    // What can be reached from the border is outside.
    Mask outside(_width, _height);
    std::vector<std::pair<int, int>> open;
    const auto reach = [&](int x, int y) {
        if (x >= 0 && y >= 0 && x < _width && y < _height && wide.at(x, y) < 1 && outside.at(x, y) == 0) {
            outside.at(x, y) = 1 - wide.at(x, y);
            open.emplace_back(x, y);
        }
    };
    for (int x = 0; x < _width; ++x) {
        reach(x, 0);
        reach(x, _height - 1);
    }
    for (int y = 0; y < _height; ++y) {
        reach(0, y);
        reach(_width - 1, y);
    }
    while (!open.empty()) {
        const auto [x, y] = open.back();
        open.pop_back();
        reach(x + 1, y);
        reach(x - 1, y);
        reach(x, y + 1);
        reach(x, y - 1);
    }
    return outside.inverted().grown(-pixels / 2).joined(*this);
}

Mask Mask::moved(int x, int y) const {
    Mask result(_width, _height);
    for (int row = std::max(0, y); row < std::min(_height, _height + y); ++row)
        for (int column = std::max(0, x); column < std::min(_width, _width + x); ++column)
            result.at(column, row) = at(column - x, row - y);
    return result;
}

Mask Mask::inverted() const {
    Mask result = *this;
    for (float& value : result._values)
        value = 1 - value;
    return result;
}

Mask Mask::operator*(const Mask& other) const {
    Mask result = *this;
    for (size_t i = 0; i < _values.size(); ++i)
        result._values[i] *= other._values[i];
    return result;
}

Mask Mask::operator*(float factor) const {
    Mask result = *this;
    for (float& value : result._values)
        value *= factor;
    return result;
}

Mask Mask::joined(const Mask& other) const {
    Mask result = *this;
    for (size_t i = 0; i < _values.size(); ++i)
        result._values[i] = std::max(_values[i], other._values[i]);
    return result;
}

} // namespace sandbox::content
