#include "sandbox/content/sound/Loudness.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sandbox::content {

namespace {

/// Two poles, two zeros.
class Filter {
public:
    /// Lets through what lies above.
    static Filter highPass(double frequency, double quality) {
        const double k = std::tan(std::numbers::pi * frequency / RATE);
        return {1, -2, 1, 1 + k / quality + k * k, 2 * (k * k - 1), 1 - k / quality + k * k};
    }
    /// The head in front of the sound: what is high comes louder, by 4 dB.
    static Filter head() {
        constexpr double QUALITY = 0.7071752369554196;
        const double k = std::tan(std::numbers::pi * 1681.974450955533 / RATE);
        const double high = std::pow(10.0, 3.999843853973347 / 20);
        const double middle = std::pow(high, 0.4996667741545416);
        return {high + middle * k / QUALITY + k * k, 2 * (k * k - high), high - middle * k / QUALITY + k * k,
            1 + k / QUALITY + k * k, 2 * (k * k - 1), 1 - k / QUALITY + k * k};
    }

    double next(double in) {
        const double out = (in * _in[0] + _first) / _out[0];
        _first = in * _in[1] - out * _out[1] + _second;
        _second = in * _in[2] - out * _out[2];
        return out;
    }

private:
    Filter(double in0, double in1, double in2, double out0, double out1, double out2)
        : _in{in0, in1, in2}, _out{out0, out1, out2} {}

    double _in[3];
    double _out[3];
    double _first = 0;
    double _second = 0;
};

} // namespace

double loudnessOf(const Samples& samples, Speaker speaker) {
    Filter head = Filter::head();
    Filter low = Filter::highPass(38.13547087602444, 0.5003270373238773);
    Filter phone = Filter::highPass(450, std::numbers::sqrt2 / 2);
    constexpr size_t WINDOW = RATE / 10;
    constexpr size_t STEP = RATE / 100;
    std::vector<double> steps(samples.size() / STEP + WINDOW / STEP, 0.0); // The energy in each hundredth.
    for (size_t i = 0; i < samples.size(); ++i) {
        const double heard = low.next(head.next(samples[i]));
        const double given = speaker == Speaker::PHONE ? phone.next(heard) : heard;
        steps[i / STEP] += given * given;
    }
    double loudest = 1e-10;
    double energy = 0;
    for (size_t i = 0; i < steps.size(); ++i) {
        energy += steps[i] - (i < WINDOW / STEP ? 0 : steps[i - WINDOW / STEP]);
        loudest = std::max(loudest, energy / WINDOW);
    }
    return 10 * std::log10(loudest) - 0.691;
}

Samples levelled(Samples samples, double loudness) {
    constexpr float KNEE = 0.45f;
    constexpr float HIGHEST = 0.67f;
    const auto factor = float(std::pow(10.0, (loudness - loudnessOf(samples)) / 20));
    for (float& sample : samples) {
        sample *= factor;
        const float over = std::abs(sample) - KNEE;
        if (over > 0)
            sample = std::copysign(KNEE + (HIGHEST - KNEE) * std::tanh(over / (HIGHEST - KNEE)), sample);
    }
    return samples;
}

} // namespace sandbox::content
