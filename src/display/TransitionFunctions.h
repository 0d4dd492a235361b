#pragma once

#include <functional>
#include <initializer_list>
#include <vector>

namespace display {

/// How a tween runs from its start to its end: takes the share of the time that has passed, 0 to 1, and gives the share
/// of the way. One that does not end at 1 leaves the property beside its target.
using Transition = std::function<double(double ratio)>;

/// The curves that have a name. Views evaluate some of them on their own too, so their digits are fixed.
class TransitionFunctions {
public:
    TransitionFunctions() = delete;

    static double linear(double ratio);

    // Cubic.
    static double easeIn(double ratio);
    static double easeOut(double ratio);
    static double easeInOut(double ratio);

    // Beyond the target and back.
    static double backOut(double ratio);
    static double elasticOut(double ratio);
    static double bounceOut(double ratio);

    static double quadIn(double ratio);
    static double quadOut(double ratio);
    static double quadInOut(double ratio);
    static double quadOutIn(double ratio);

    static double explosionIn(double ratio);
    static double explosionBigIn(double ratio);

    // Waves. `sine`, `rotate` and `cos` do not end at 1.
    static double sine(double ratio);
    static double rotate(double ratio);
    static double sin(double ratio);
    static double sinl(double ratio);
    static double cos(double ratio);

    static double cameraZ(double ratio);
    static double coinRotation(double ratio);
    static double coinFall(double ratio);
    static double linearOut(double ratio);
};

/// A point that a curve passes through, with the slopes at which it arrives and leaves.
struct CurveKey {
    double x;
    double y;
    double inTangent;
    double outTangent;
};

/// A curve through keys given by rising x, cubic between neighbours. It is a transition itself: hand it to the tween.
class CurveTransition final {
public:
    CurveTransition(std::initializer_list<CurveKey> keys) : _keys(keys) {}

    double transitionFunc(double ratio) const;
    double operator()(double ratio) const { return transitionFunc(ratio); }

private:
    std::vector<CurveKey> _keys;
};

} // namespace display
