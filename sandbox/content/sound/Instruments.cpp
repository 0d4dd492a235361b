#include "sandbox/content/sound/Instruments.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <map>
#include <numbers>
#include <numeric>
#include <stdexcept>

namespace sandbox::content {

namespace {

constexpr float TURN = 2 * std::numbers::pi_v<float>;

/// Where a voice is in its swing. Less than a turn, or numbers would soon be too coarse for its pitch.
class Swing {
public:
    explicit Swing(float turns = 0) : _turns(turns) {}
    float next(float frequency) {
        _turns += frequency / RATE;
        _turns -= std::floor(_turns);
        return TURN * _turns;
    }

private:
    float _turns;
};

/// Voices of a struck body: each has its own pitch and dies away in its own time.
Samples struck(const Tone& tone, const std::vector<std::array<float, 3>>& partials) {
    Samples samples(size_t(tone.seconds * RATE));
    for (const auto& [pitch, volume, length] : partials) {
        Swing swing;
        for (size_t i = 0; i < samples.size(); ++i) {
            const float time = float(i) / RATE;
            samples[i] += volume * std::sin(swing.next(tone.at(time / tone.seconds) * pitch)) *
                          std::exp(-time * 5 / (tone.seconds * length)) * std::min(1.0f, float(i) / 60);
        }
    }
    return samples;
}

Samples bell(const Tone& tone) {
    return struck(tone, {{0.5f, 0.25f, 1.0f}, {1, 0.5f, 0.9f}, {1.19f, 0.22f, 0.7f}, {1.5f, 0.14f, 0.55f},
                            {2, 0.24f, 0.5f}, {2.74f, 0.16f, 0.32f}, {4.1f, 0.10f, 0.2f}, {5.43f, 0.07f, 0.12f}});
}

Samples glass(const Tone& tone) {
    return struck(tone, {{1, 0.6f, 1}, {2.32f, 0.25f, 0.5f}, {4.25f, 0.14f, 0.25f}, {6.63f, 0.08f, 0.14f}});
}

Samples drum(const Tone& tone) {
    Samples samples(size_t(tone.seconds * RATE));
    Noise noise;
    Swing swing;
    float dull = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float time = float(i) / RATE;
        const float phase = swing.next(tone.at(time / tone.seconds) * (1 + 1.6f * std::exp(-time * 38)));
        dull += 0.25f * (noise.next() - dull);
        samples[i] = 0.85f * std::sin(phase) * std::exp(-time * 6 / tone.seconds) + 0.7f * dull * std::exp(-time * 60);
    }
    return samples;
}

/// A plucked string: what runs along it comes back softer each time.
Samples harp(const Tone& tone) {
    // The way there and back is seldom a whole number of samples. Half a one is lost by softening, the rest by an
    // all-pass; without it high strings would be a quarter of a tone sharp.
    const float way = float(RATE) / tone.from - 0.5f;
    Samples string(size_t(way - 0.1f));
    const float rest = way - float(string.size());
    const float allPass = (1 - rest) / (1 + rest);

    Noise noise;
    float soft = 0;
    for (float& place : string)
        place = soft += 0.45f * (noise.next() - soft);
    // At rest it lies straight, or the loudspeaker would lean to one side.
    const float lean = std::accumulate(string.begin(), string.end(), 0.0f) / float(string.size());
    for (float& place : string)
        place -= lean;

    Samples samples(size_t(tone.seconds * RATE));
    const float holding = std::pow(0.001f, 1 / (tone.seconds * tone.from));
    float last = 0;
    float lastSoft = 0;
    float delayed = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        float& place = string[i % string.size()];
        samples[i] = place * 1.5f;
        const float softened = (place + last) * 0.5f * holding;
        last = place;
        delayed = allPass * (softened - delayed) + lastSoft;
        lastSoft = softened;
        place = delayed;
    }
    return samples;
}

/// Wind that sweeps past, around a pitch.
Samples wind(const Tone& tone) {
    Samples samples(size_t(tone.seconds * RATE));
    Noise noise;
    float low = 0;
    float band = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float part = float(i) / float(samples.size());
        const float tuned = 2 * std::sin(TURN / 2 * std::min(tone.at(part), 7000.0f) / RATE);
        low += tuned * band;
        band += tuned * (noise.next() - low - 0.35f * band);
        samples[i] = 0.7f * band * std::pow(std::sin(part * TURN / 2), 1.5f);
    }
    return samples;
}

/// Stones that rub and knock.
Samples stone(const Tone& tone) {
    Samples samples(size_t(tone.seconds * RATE));
    Noise noise;
    float dull = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float part = float(i) / float(samples.size());
        dull += std::min(0.9f, tone.at(part) / 4000) * (noise.next() - dull);
        const float knocks = 0.4f + 0.6f * std::abs(std::sin(part * tone.seconds * 95));
        samples[i] = 1.6f * dull * knocks * std::exp(-part * 4.5f) * std::min(1.0f, float(i) / 90);
    }
    return samples;
}

/// From 0 to 1 without a corner.
float rising(float part) {
    const float inside = std::clamp(part, 0.0f, 1.0f);
    return inside * inside * (3 - 2 * inside);
}

/// Overtones of a voice; each is weaker than the one below it, by as much as the tone is dark.
float overtones(float phase, int count, float brightness) {
    float sum = 0;
    float volume = 1;
    for (int i = 1; i <= count; ++i, volume *= brightness)
        sum += std::sin(phase * float(i)) * volume / float(i);
    return sum;
}

/// Blown: a note is pushed, sinks back, swells if it has the time, and is let go. Loud brass is bright brass.
Samples horn(const Tone& tone) {
    constexpr float LETTING_GO = 0.16f;
    Samples samples(size_t(tone.seconds * RATE));
    Swing swing;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float time = float(i) / RATE;
        const float part = time / tone.seconds;
        const float trembling = 0.004f * std::sin(time * 34) * rising(time * 1.6f - 0.4f);
        const float pushed = 0.6f + 0.4f * std::exp(-time * 7);
        const float swelling = 0.3f * rising((time - 0.35f) * 1.4f);
        const float breath = rising(time / 0.07f) * (pushed + swelling) * rising((tone.seconds - time) / LETTING_GO);
        samples[i] = 0.5f * breath * overtones(swing.next(tone.at(part) * (1 + trembling)), 12, 0.45f + 0.45f * breath);
    }
    return samples;
}

/// Several violins, which are never quite together.
Samples strings(const Tone& tone) {
    Samples samples(size_t(tone.seconds * RATE));
    for (const float apart : {-0.0025f, 0.0f, 0.0025f}) {
        Swing swing(std::abs(apart) * 100);
        for (size_t i = 0; i < samples.size(); ++i) {
            const float time = float(i) / RATE;
            const float phase = swing.next(tone.at(time / tone.seconds) * (1 + apart));
            const float bow = rising(time / 0.35f) * rising((tone.seconds - time) / 0.6f);
            samples[i] += 0.22f * bow * overtones(phase, 9, 0.82f);
        }
    }
    return samples;
}

Samples flute(const Tone& tone) {
    Samples samples(size_t(tone.seconds * RATE));
    Noise noise;
    Swing swing;
    float breath = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float time = float(i) / RATE;
        const float part = time / tone.seconds;
        const float phase = swing.next(tone.at(part) * (1 + 0.005f * std::sin(time * 31) * std::min(1.0f, time * 2)));
        breath += 0.12f * (noise.next() - breath);
        const float swell = std::min(1.0f, time * 14) * std::min(1.0f, (tone.seconds - time) * 9);
        samples[i] = swell * (0.7f * std::sin(phase) + 0.16f * std::sin(phase * 2) + 0.05f * std::sin(phase * 3) +
                                 0.12f * breath);
    }
    return samples;
}

/// The click of a finger on wood.
Samples click(const Tone& tone) {
    Samples samples(size_t(tone.seconds * RATE));
    Noise noise;
    Swing swing;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float part = float(i) / float(samples.size());
        samples[i] =
            (0.8f * std::sin(swing.next(tone.at(part))) + 0.3f * noise.next() * (part < 0.12f)) * std::exp(-part * 7);
    }
    return samples;
}

} // namespace

float Tone::at(float part) const {
    return from * std::pow(to / from, part);
}

float Noise::next() {
    _state = _state * 1664525u + 1013904223u;
    return float(int32_t(_state)) / 2147483648.0f;
}

const Instrument& instrumentOf(const std::string& name) {
    static const std::map<std::string, Instrument> INSTRUMENTS{{"bell", {bell, 2.5f}}, {"glass", {glass, 1}},
        {"drum", {drum, 0.3f}}, {"harp", {harp, 1.6f}}, {"wind", {wind}}, {"stone", {stone}}, {"horn", {horn, 0.1f}},
        {"strings", {strings, 0.5f}}, {"flute", {flute}}, {"click", {click}}};
    const auto instrument = INSTRUMENTS.find(name);
    if (instrument == INSTRUMENTS.end())
        throw std::runtime_error("there is no instrument '" + name + "'");
    return instrument->second;
}

} // namespace sandbox::content
