#include "sandbox/content/Sound.h"

#include "platform/audio/Decoder.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <map>
#include <numbers>
#include <numeric>
#include <sstream>
#include <stdexcept>

namespace sandbox::content {

namespace {

constexpr int RATE = 44100;
constexpr float TURN = 2 * std::numbers::pi_v<float>;

using Samples = std::vector<float>;

struct Tone {
    float from;
    float to;
    float seconds;

    /// Frequency after a part of the time.
    float at(float part) const { return from * std::pow(to / from, part); }
};

/// Chance, but the same at each build.
class Noise {
public:
    float next() {
        _state = _state * 1664525u + 1013904223u;
        return float(int32_t(_state)) / 2147483648.0f;
    }

private:
    uint32_t _state = 12345;
};

/// Voices of a struck body: each has its own pitch and dies away in its own time.
Samples struck(const Tone& tone, const std::vector<std::array<float, 3>>& partials) {
    Samples samples(size_t(tone.seconds * RATE));
    for (const auto& [pitch, volume, length] : partials) {
        float phase = 0;
        for (size_t i = 0; i < samples.size(); ++i) {
            const float time = float(i) / RATE;
            phase += TURN * tone.at(time / tone.seconds) * pitch / RATE;
            samples[i] += volume * std::sin(phase) * std::exp(-time * 5 / (tone.seconds * length)) *
                          std::min(1.0f, float(i) / 60);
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
    float phase = 0;
    float dull = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float time = float(i) / RATE;
        phase += TURN * tone.at(time / tone.seconds) * (1 + 1.6f * std::exp(-time * 38)) / RATE;
        dull += 0.25f * (noise.next() - dull);
        samples[i] = 0.85f * std::sin(phase) * std::exp(-time * 6 / tone.seconds) + 0.7f * dull * std::exp(-time * 60);
    }
    return samples;
}

/// A plucked string.
Samples harp(const Tone& tone) {
    Samples samples(size_t(tone.seconds * RATE));
    Noise noise;
    Samples string(size_t(float(RATE) / tone.from));
    float soft = 0;
    for (float& place : string)
        place = soft += 0.55f * (noise.next() - soft);
    // At rest it lies straight, or the loudspeaker would lean to one side.
    const float lean = std::accumulate(string.begin(), string.end(), 0.0f) / float(string.size());
    for (float& place : string)
        place -= lean;
    const float holding = std::pow(0.001f, 1 / (tone.seconds * tone.from));
    size_t place = 0;
    for (float& sample : samples) {
        const size_t next = (place + 1) % string.size();
        sample = string[place] * 1.5f;
        string[place] = (string[place] + string[next]) * 0.5f * holding;
        place = next;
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

Samples horn(const Tone& tone) {
    Samples samples(size_t(tone.seconds * RATE));
    float phase = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float time = float(i) / RATE;
        const float part = time / tone.seconds;
        phase += TURN * tone.at(part) * (1 + 0.004f * std::sin(time * 34) * std::min(1.0f, time * 4)) / RATE;
        const float swell = std::min(1.0f, time * 22) * std::min(1.0f, (1 - part) * 6);
        float sum = 0;
        for (int i2 = 1; i2 <= 9; ++i2)
            sum += std::sin(phase * float(i2)) / float(i2) * std::pow(0.5f + 0.42f * swell, float(i2 - 1));
        samples[i] = 0.42f * sum * swell;
    }
    return samples;
}

Samples flute(const Tone& tone) {
    Samples samples(size_t(tone.seconds * RATE));
    Noise noise;
    float phase = 0;
    float breath = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float time = float(i) / RATE;
        const float part = time / tone.seconds;
        phase += TURN * tone.at(part) * (1 + 0.005f * std::sin(time * 31) * std::min(1.0f, time * 2)) / RATE;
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
    float phase = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float part = float(i) / float(samples.size());
        phase += TURN * tone.at(part) / RATE;
        samples[i] = (0.8f * std::sin(phase) + 0.3f * noise.next() * (part < 0.12f)) * std::exp(-part * 7);
    }
    return samples;
}

float pitchOf(const std::string& text) {
    if (!text.empty() && text[0] >= 'A' && text[0] <= 'G') {
        constexpr int STEPS[] = {9, 11, 0, 2, 4, 5, 7};
        const bool isSharp = text.size() > 2 && text[1] == '#';
        const int octave = std::stoi(text.substr(isSharp ? 2 : 1));
        return 440 * std::pow(2.0f, float(STEPS[text[0] - 'A'] + isSharp - 9 + (octave - 4) * 12) / 12);
    }
    return std::stof(text);
}

/// What a small hall adds.
void addRoom(Samples& samples, float strength) {
    const size_t length = samples.size() + size_t(RATE * 0.9f);
    samples.resize(length, 0);
    Samples echoes(length, 0);
    for (const auto& [milliseconds, holding] :
        {std::pair{29.7f, 0.80f}, {37.1f, 0.78f}, {41.1f, 0.76f}, {43.7f, 0.74f}, {53.3f, 0.70f}}) {
        const size_t delay = size_t(milliseconds * RATE / 1000);
        Samples line(delay, 0);
        float soft = 0;
        for (size_t i = 0; i < length; ++i) {
            const float back = line[i % delay];
            soft += 0.45f * (back - soft);
            line[i % delay] = samples[i] + soft * holding;
            echoes[i] += back / 5;
        }
    }
    for (size_t i = 0; i < length; ++i)
        samples[i] += echoes[i] * strength;
    while (samples.size() > 1000 && std::abs(samples.back()) < 0.0012f)
        samples.pop_back();
}

std::string wav(const Samples& samples, int rate = RATE) {
    std::string bytes;
    const auto number = [&bytes](uint32_t value, int count) {
        for (int i = 0; i < count; ++i)
            bytes += char(value >> (8 * i) & 255);
    };
    const uint32_t size = uint32_t(samples.size() * 2);
    bytes += "RIFF";
    number(36 + size, 4);
    bytes += "WAVEfmt ";
    number(16, 4);
    number(1, 2); // Plain samples,
    number(1, 2); // one channel.
    number(uint32_t(rate), 4);
    number(uint32_t(rate) * 2, 4);
    number(2, 2);
    number(16, 2);
    bytes += "data";
    number(size, 4);
    for (size_t i = 0; i < samples.size(); ++i) {
        const float fading = std::min(1.0f, float(samples.size() - i) / 400);
        number(uint32_t(int32_t(std::tanh(samples[i] * fading) * 32000)), 2);
    }
    return bytes;
}

struct Instrument {
    Samples (*play)(const Tone&);
    float ringing = 0; ///< Seconds beyond a note's beats: strings and bells are not stopped.
};

const Instrument& instrumentOf(const std::string& name) {
    static const std::map<std::string, Instrument> INSTRUMENTS{{"bell", {bell, 2.5f}}, {"glass", {glass, 1}},
        {"drum", {drum, 0.3f}}, {"harp", {harp, 1.6f}}, {"wind", {wind}}, {"stone", {stone}}, {"horn", {horn}},
        {"flute", {flute}}, {"click", {click}}};
    const auto instrument = INSTRUMENTS.find(name);
    if (instrument == INSTRUMENTS.end())
        throw std::runtime_error("there is no instrument '" + name + "'");
    return instrument->second;
}

std::string recordings;

/// All of them come equally loud.
Samples recorded(const std::string& name, float seconds) {
    std::string file = recordings + "/" + name + ".ogg";
    if (!std::filesystem::exists(file))
        file = recordings + "/" + name + ".wav";
    std::ifstream stream(file, std::ios::binary);
    platform::Decoder decoder(
        std::make_shared<const std::string>(std::istreambuf_iterator(stream), std::istreambuf_iterator<char>()));
    std::vector<int16_t> decoded;
    while (decoder.read(decoded)) {
    }
    const auto channels = size_t(decoder.channels());
    Samples samples;
    float loudest = 0.01f;
    for (size_t i = 0; i < decoded.size(); i += channels) {
        samples.push_back(float(decoded[i] + decoded[i + channels - 1]) / 65536);
        loudest = std::max(loudest, std::abs(samples.back()));
    }
    if (seconds > 0)
        samples.resize(std::min(samples.size(), size_t(seconds * RATE)));
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] *= std::min(1.0f, float(samples.size() - i) / (0.1f * RATE)) / loudest;
    return samples;
}

void add(Samples& all, const Samples& samples, float volume, float start) {
    const size_t first = size_t(start * RATE);
    all.resize(std::max(all.size(), first + samples.size()), 0);
    for (size_t i = 0; i < samples.size(); ++i)
        all[first + i] += samples[i] * volume;
}

std::vector<std::string> split(const std::string& text) {
    std::istringstream stream(text);
    std::vector<std::string> parts;
    for (std::string part; std::getline(stream, part, ',');)
        parts.push_back(part);
    return parts;
}

} // namespace

void openRecordings(const std::string& folder) {
    recordings = folder;
}

std::string playSound(const std::vector<std::string>& words) {
    Samples all;
    for (size_t i = 0; i < words.size(); ++i) {
        std::vector<std::string> voice;
        for (; i < words.size() && words[i] != "+"; ++i)
            voice.push_back(words[i]);
        if (voice.size() < 4)
            throw std::runtime_error("a voice needs its instrument, pitch, seconds and volume");
        const float volume = std::stof(voice[3]);
        float start = voice.size() > 4 ? std::stof(voice[4]) : 0;
        if (voice[0] == "recording") {
            add(all, recorded(voice[1], std::stof(voice[2])), volume, start);
            continue;
        }
        const Instrument& instrument = instrumentOf(voice[0]);
        const float step = voice.size() > 5 ? std::stof(voice[5]) : 0;
        for (const std::string& pitch : split(voice[1])) {
            const size_t glide = pitch.find('>');
            const float from = pitchOf(pitch.substr(0, glide));
            const float to = glide == std::string::npos ? from : pitchOf(pitch.substr(glide + 1));
            add(all, instrument.play({from, to, std::stof(voice[2])}), volume, start);
            start += step;
        }
    }
    addRoom(all, 0.5f);
    return wav(all);
}

std::string playMusic(const std::vector<std::vector<std::string>>& voices) {
    Samples all;
    for (const auto& words : voices) {
        if (words.size() < 4)
            throw std::runtime_error("a voice needs its speed, instrument, volume and notes");
        const float beat = 60 / std::stof(words[0]);
        const Instrument& instrument = instrumentOf(words[1]);
        const float volume = std::stof(words[2]);
        float start = 0;
        for (size_t i = 3; i < words.size(); ++i) {
            const bool isBroken = words[i][0] == '~';
            const size_t colon = words[i].find(':');
            const float seconds = beat * (colon == std::string::npos ? 1 : std::stof(words[i].substr(colon + 1)));
            const auto pitches = split(words[i].substr(isBroken, colon - isBroken));
            const float step = isBroken ? seconds / float(pitches.size()) : 0;
            float at = start;
            for (const std::string& pitch : pitches) {
                if (pitch != "-")
                    add(all,
                        instrument.play(
                            {pitchOf(pitch), pitchOf(pitch), (isBroken ? step : seconds) + instrument.ringing}),
                        volume, at);
                at += step;
            }
            start += seconds;
        }
    }
    addRoom(all, 0.6f);
    // Half the rate: music is long, and nothing in it is shrill.
    Samples halved(all.size() / 2);
    for (size_t i = 0; i < halved.size(); ++i)
        halved[i] = (all[2 * i] + all[2 * i + 1]) / 2;
    return wav(halved, RATE / 2);
}

} // namespace sandbox::content
