/*
 * Loads PNG paintings from one folder and makes adapted pictures from them: larger, lit at the
 * rim, or faded out where they were cut off. The folder is kept in a variable shared by the whole
 * program, so open has to run before load. The other methods need no such order and leave the
 * caller's picture unchanged. Colours are taken as already multiplied by their alpha, so no
 * channel may exceed it, and fading a pixel means scaling all four values.
 */
#include "sandbox/content/paint/Painting.h"

#include "sandbox/content/paint/Mask.h"
#include "sandbox/content/paint/Noise.h"

#include <numbers>

namespace sandbox::content {

namespace {

std::string folder;

/// Which pixels make a new one, with Lanczos' weights: 3 to each side.
std::vector<std::pair<int, std::vector<float>>> windows(int from, int to) {
    // Counted in pixels of the old picture. From 4 to 8, new pixel 0 has its place at -0.25, so
    // its window runs from pixel -3 to 2. Windows may thus reach past either end, and whoever uses
    // them must clamp the index.
    constexpr int REACH = 3;
    std::vector<std::pair<int, std::vector<float>>> result;
    for (int i = 0; i < to; ++i) {
        const double place = (i + 0.5) * from / to - 0.5;
        const int first = int(std::floor(place)) - REACH + 1;
        std::vector<float> weights;
        float sum = 0;
        for (int pixel = first; pixel < first + 2 * REACH; ++pixel) {
            // At distance 0 the formula would divide zero by zero, hence the fixed weight of 1
            // there.
            const double away = std::numbers::pi * (place - pixel);
            const double weight =
                std::abs(away) < 1e-9 ? 1 : std::sin(away) * std::sin(away / REACH) * REACH / (away * away);
            weights.push_back(float(weight));
            sum += weights.back();
        }
        // The six weights seldom add up to exactly 1; without this an even area would come out
        // with faint stripes.
        for (float& weight : weights)
            weight /= sum;
        result.emplace_back(first, std::move(weights));
    }
    return result;
}

/// Rings around sharp edges may have left what no colour can be.
Colour possible(Colour colour) {
    // Alpha comes first because it is the upper limit for the colours: red 0.7 at alpha 0.5
    // becomes 0.5.
    const float a = std::clamp(colour.a, 0.0f, 1.0f);
    return {std::clamp(colour.r, 0.0f, a), std::clamp(colour.g, 0.0f, a), std::clamp(colour.b, 0.0f, a), a};
}

Mask shapeOf(const Picture& picture) {
    Mask shape(picture.width(), picture.height());
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            shape.at(x, y) = picture.at(x, y).a;
    return shape;
}

} // namespace

void Painting::open(const std::string& place) {
    folder = place;
}

Picture Painting::load(const std::string& name) {
    return Picture::load(folder + "/" + name + ".png");
}

Painting::Area Painting::shown(const Picture& picture) {
    // Starts inside out, so that the first visible pixel sets all four sides. Right and bottom are
    // the last visible pixels themselves: columns 3 to 7 give a middle of 5. If nothing is more
    // than half opaque, left stays at the width and right at 0, which callers can tell by left
    // being greater than right.
    Area area{picture.width(), picture.height(), 0, 0};
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (picture.at(x, y).a > 0.5f)
                area = {
                    std::min(area.left, x), std::min(area.top, y), std::max(area.right, x), std::max(area.bottom, y)};
    return area;
}

// Works in two passes, first the width and then the height, so each new pixel needs 6 + 6 samples
// instead of 36. Sharpening follows on the finished size.
Picture Painting::enlarged(const Picture& picture, double factor) {
    const int width = int(std::lround(picture.width() * factor));
    const int height = int(std::lround(picture.height() * factor));
    Picture wide(width, picture.height());
    const auto columns = windows(picture.width(), width);
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < width; ++x) {
            // Clamping the index repeats the outermost pixel where a window reaches beyond the
            // edge. Values out of range are left alone until both passes are done.
            const auto& [first, weights] = columns[size_t(x)];
            for (int i = 0; i < int(weights.size()); ++i)
                wide.at(x, y) += picture.at(std::clamp(first + i, 0, picture.width() - 1), y) * weights[size_t(i)];
        }
    Picture large(width, height);
    const auto rows = windows(picture.height(), height);
    for (int y = 0; y < height; ++y) {
        const auto& [first, weights] = rows[size_t(y)];
        for (int i = 0; i < int(weights.size()); ++i) {
            const int row = std::clamp(first + i, 0, picture.height() - 1);
            for (int x = 0; x < width; ++x)
                large.at(x, y) += wide.at(x, row) * weights[size_t(i)];
        }
    }

    // What was lost between the pixels is brought back by what differs from the surroundings.
    constexpr float SHARPNESS = 1.0f;
    // Blurring is done on masks, which hold one value for each pixel, so the colour is split into
    // four of them.
    Mask channels[4] = {{width, height}, {width, height}, {width, height}, {width, height}};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const Colour colour = large.at(x, y) = possible(large.at(x, y));
            const float parts[] = {colour.r, colour.g, colour.b, colour.a};
            for (int i = 0; i < 4; ++i)
                channels[i].at(x, y) = parts[i];
        }
    // The blur grows with the factor, so it spans about the same part of the painting at each
    // size.
    for (Mask& channel : channels)
        channel = channel.blurred(float(factor) * 1.1f);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const Colour around{channels[0].at(x, y), channels[1].at(x, y), channels[2].at(x, y), channels[3].at(x, y)};
            Colour& colour = large.at(x, y);
            // Twice the colour less its surroundings: 0.6 amid 0.5 becomes 0.7, while even areas
            // stay as they are.
            Colour sharp = colour + (colour + around * -1) * SHARPNESS;
            sharp.a = colour.a; // The outline stays soft.
            // Must come after alpha is restored, since that alpha limits the sharpened colours.
            colour = possible(sharp);
        }
    return large;
}

Picture Painting::lit(Picture picture, float strength) {
    const Mask shape = shapeOf(picture);
    // Ties the rim's breadth to the height: at 520 pixels edge is 4, and the shape is moved by 3
    // and 6 whole pixels.
    const float edge = float(picture.height()) / 130;
    // Light falls on edges behind which, towards the lamp, there is nothing.
    const Mask behind = shape.moved(int(edge * 0.8f), int(edge * 1.6f)).blurred(edge);
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            Colour& colour = picture.at(x, y);
            // The first factor asks how little of the moved shape lies here, the second how opaque
            // the pixel itself is. As they are multiplied, a zero in either leaves no rim.
            const float rim = smooth(0.25f, 0.85f, 1 - behind.at(x, y)) * smooth(0.8f, 1, shape.at(x, y)) * strength;
            const Colour lamp = rgb(0xFFF0D0, colour.a);
            // Bright colours gain more: it is the light that changes, not the paint.
            const float own = 0.35f + 0.65f * std::max({colour.r, colour.g, colour.b});
            // A black pixel takes 0.35 of the rim's light, one whose brightest channel is 0.4
            // takes 0.61, and full white takes all.
            colour = mix(colour, lamp, rim * own);
        }
    return picture;
}

Picture Painting::withoutCuts(Picture picture) {
    const int width = picture.width();
    const int height = picture.height();
    // Lengths below are meant for a picture 400 high; at 800 each counts double.
    const float unit = float(height) / 400;
    const auto isCut = [&](int x0, int y0, int stepX, int stepY, int length) {
        int shown = 0;
        for (int i = 0; i < length; ++i)
            shown += picture.at(x0 + stepX * i, y0 + stepY * i).a > 0.5f;
        return float(shown) > 4 * unit;
    };
    // All three borders are examined before the loop, because the loop fades the very pixels they
    // are judged by. The bottom is not examined: it fades in any case.
    const bool left = isCut(0, 0, 0, 1, height);
    const bool right = isCut(width - 1, 0, 0, 1, height);
    const bool top = isCut(0, 0, 1, 0, width);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float ragged = clouds(float(x) / 45 / unit, float(y) / 45 / unit, 3, 4);
            // The noise shifts the fade but cannot push it out of its length: at distance 0 the
            // value is at most 0, and at the full length at least 1. With ragged at 0.5 it climbs
            // from about 0.19 to 0.81 of the length.
            const auto rest = [&](int away, float length) {
                return smooth(0, 1, float(away) / (length * unit) * 1.6f - ragged * 0.6f);
            };
            // Factors are multiplied, so a corner fades from both of its sides.
            float kept = rest(height - 1 - y, 78);
            if (left)
                kept *= rest(x, 42);
            if (right)
                kept *= rest(width - 1 - x, 42);
            if (top)
                kept *= rest(y, 20);
            picture.at(x, y) = picture.at(x, y) * kept;
        }
    return picture;
}

} // namespace sandbox::content
