#include "display/TransitionFunctions.h"

#include <cmath>
#include <numbers>

namespace display {

namespace {

constexpr double PI = std::numbers::pi;

// The first half of the time runs through one curve, the second through another.
template <class First, class Second>
double combine(First first, Second second, double r) {
    return r < 0.5 ? 0.5 * first(r * 2) : 0.5 * second((r - 0.5) * 2) + 0.5;
}

} // namespace

double TransitionFunctions::linear(double r) {
    return r;
}

double TransitionFunctions::easeIn(double r) {
    return r * r * r;
}

double TransitionFunctions::easeOut(double r) {
    const double s = r - 1;
    return s * s * s + 1;
}

double TransitionFunctions::easeInOut(double r) {
    return combine(easeIn, easeOut, r);
}

double TransitionFunctions::backOut(double r) {
    constexpr double OVERSHOOT = 1.70158;
    const double s = r - 1;
    return s * s * ((OVERSHOOT + 1) * s + OVERSHOOT) + 1;
}

double TransitionFunctions::elasticOut(double r) {
    if (r == 0 || r == 1)
        return r;
    constexpr double PERIOD = 0.3;
    return std::pow(2, -10 * r) * std::sin((r - PERIOD / 4) * (2 * PI) / PERIOD) + 1;
}

double TransitionFunctions::bounceOut(double r) {
    constexpr double K = 7.5625;
    constexpr double P = 2.75;
    const auto bounce = [&](double centre, double low) { return K * (r - centre / P) * (r - centre / P) + low; };
    if (r < 1 / P)
        return bounce(0, 0);
    if (r < 2 / P)
        return bounce(1.5, 0.75);
    if (r < 2.5 / P)
        return bounce(2.25, 0.9375);
    return bounce(2.625, 0.984375);
}

double TransitionFunctions::quadIn(double r) {
    return r * r;
}

double TransitionFunctions::quadOut(double r) {
    return -(r - 1) * (r - 1) + 1;
}

double TransitionFunctions::quadInOut(double r) {
    return combine(quadIn, quadOut, r);
}

double TransitionFunctions::quadOutIn(double r) {
    return combine(quadOut, quadIn, r);
}

double TransitionFunctions::explosionIn(double r) {
    if (r < 0.2)
        return -0.05 * easeOut(r / 0.2);
    const double s = (r - 0.2) / 0.8;
    return -0.05 + 1.05 * s * s;
}

double TransitionFunctions::explosionBigIn(double r) {
    if (r < 0.3)
        return -0.3 * easeOut(r / 0.3);
    const double s = (r - 0.3) / 0.7;
    return -0.3 + 1.3 * s * s;
}

double TransitionFunctions::sine(double r) {
    return 0.5 + std::sin(2 * PI * r) * 0.5;
}

double TransitionFunctions::rotate(double r) {
    return std::sin(r * PI * 2);
}

double TransitionFunctions::sin(double r) {
    return std::sin(r * PI - PI / 2) / 2 + 0.5;
}

double TransitionFunctions::sinl(double r) {
    return (sin(r) + r) / 2;
}

double TransitionFunctions::cos(double r) {
    return std::cos(r * PI - PI / 2);
}

double TransitionFunctions::cameraZ(double r) {
    constexpr double LOWEST = -0.03;
    if (r < 0.15) {
        const double s = r / 0.15;
        return LOWEST * (2 - ((s - 1) * (s - 1) + 1));
    }
    return LOWEST + sin((r - 0.15) / (1 - 0.15)) * (1 - LOWEST);
}

double TransitionFunctions::coinRotation(double r) {
    if (r < 0.7)
        return 1.1 * (r / 0.7);
    if (r < 0.87) {
        const double s = (r - 0.7) / (0.87 - 0.7) - 1;
        return 0.95 - (0.95 - 1.1) * s * s;
    }
    const double s = (r - 0.87) / (1 - 0.87);
    return 0.95 + (1 - 0.95) * s * s;
}

double TransitionFunctions::coinFall(double r) {
    if (r < 0.7)
        return r / 0.7 * (r / 0.7);
    if (r < 0.86) {
        const double s = (r - 0.7) / (0.86 - 0.7) - 1;
        return 0.9 - (0.9 - 1) * s * s;
    }
    const double s = (r - 0.86) / (1 - 0.86);
    return 0.9 + (1 - 0.9) * s * s;
}

double TransitionFunctions::linearOut(double r) {
    if (r < 0.8)
        return 0.9 * (r / 0.8);
    const double s = (r - 0.8) / (1 - 0.8);
    return 0.9 + quadOut(s) * (1 - 0.9);
}

double CurveTransition::transitionFunc(double ratio) const {
    if (_keys.size() < 2)
        return _keys.empty() ? ratio : _keys.front().y;
    size_t next = 1; // Before the first key the first piece goes on.
    while (next < _keys.size() - 1 && _keys[next].x <= ratio)
        ++next;
    const CurveKey& from = _keys[next - 1];
    const CurveKey& to = _keys[next];

    const double width = to.x - from.x;
    if (width == 0)
        return to.y;
    const double t = (ratio - from.x) / width;
    const double t2 = t * t;
    const double t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * from.y + (t3 - 2 * t2 + t) * (from.outTangent * width) +
           (t3 - t2) * (to.inTangent * width) + (-2 * t3 + 3 * t2) * to.y;
}

} // namespace display
