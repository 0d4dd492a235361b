#pragma once

#include "skeleton/Curve.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

namespace skeleton {

/// How a key's numbers become those of the next one.
struct Easing {
    enum class Kind : uint8_t {
        HOLD,
        LINEAR,
        WAVE,  ///< Half a cosine, by its share.
        CURVE, ///< The share of the way by the share of the time, both from 0 to 1; in one or more pieces.
        CURVE_OF_EACH_NUMBER, ///< Its value by the share of the time.
    };
    Kind kind = Kind::LINEAR;
    double strength = 1; ///< Of the wave; the rest of the way is even.
    std::vector<Curve> curves{};
};

/// Numbers at certain times, and between them.
class Keys {
public:
    /// Between a key and the next one.
    struct Moment {
        size_t key;
        double timeShare;
        double share; ///< Of the way; may leave 0 to 1.
    };

    /// So many numbers a key.
    explicit Keys(size_t width) : _width(width) {}
    /// In the order of their times.
    void add(double time, const double* numbers, Easing easing = {});
    /// The keys have a time of their own: so much slower, shifted by so many seconds, and over and over.
    void setClock(double slowness, double shift, double length);

    bool isEmpty() const { return _times.empty(); }
    size_t count() const { return _times.size(); }
    double time(size_t key) const { return _times[key]; }
    /// Nothing before the first key.
    std::optional<Moment> find(double time) const;
    /// Leaves the numbers alone before the first key.
    void read(double time, double* numbers) const;

private:
    size_t _width;
    std::vector<double> _times;
    std::vector<double> _numbers;
    std::vector<Easing> _easings;
    double _slowness = 1;
    double _shift = 0;
    double _length = 0; ///< 0: the time is that of the state.
};

} // namespace skeleton
