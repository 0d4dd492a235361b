#include "sandbox/content/sound/Sound.h"

#include "platform/audio/Decoder.h"
#include "sandbox/content/sound/Loudness.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace sandbox::content {

namespace {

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
}

/// What ends is let go: a loudspeaker that springs back clicks.
void endSoftly(Samples& samples) {
    constexpr size_t LENGTH = 400;
    for (size_t i = 0; i < std::min(LENGTH, samples.size()); ++i)
        samples[samples.size() - 1 - i] *= float(i) / LENGTH;
}

std::string ogg(const Samples& samples) {
    std::string bytes;
    const auto sizeOf = [](void* all) { return sf_count_t(static_cast<std::string*>(all)->size()); };
    SF_VIRTUAL_IO memory{}; // Such a file is only ever added to.
    memory.get_filelen = sizeOf;
    memory.tell = sizeOf;
    memory.seek = [](sf_count_t, int, void* all) { return sf_count_t(static_cast<std::string*>(all)->size()); };
    memory.write = [](const void* part, sf_count_t size, void* all) {
        static_cast<std::string*>(all)->append(static_cast<const char*>(part), size_t(size));
        return size;
    };
    SF_INFO info{};
    info.samplerate = RATE;
    info.channels = 1;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file(sf_open_virtual(&memory, SFM_WRITE, &info, &bytes), sf_close);
    if (!file)
        throw std::runtime_error(sf_strerror(nullptr));
    double quality = 0.4;
    sf_command(file.get(), SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    for (size_t i = 0; i < samples.size();) { // The library takes all that it is given onto its stack.
        const size_t count = std::min<size_t>(samples.size() - i, 4096);
        if (sf_write_float(file.get(), samples.data() + i, sf_count_t(count)) != sf_count_t(count))
            throw std::runtime_error(sf_strerror(file.get()));
        i += count;
    }
    file.reset(); // Writes the end.
    return bytes;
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

/// With all that is played several times.
std::vector<std::string> unfolded(const std::vector<std::string>& words) {
    std::vector<std::string> notes;
    size_t begin = 0;
    for (const std::string& word : words) {
        if (word == "[") {
            begin = notes.size();
        } else if (word[0] == ']') {
            const std::vector<std::string> part(notes.begin() + ptrdiff_t(begin), notes.end());
            for (int i = 1; i < std::stoi(word.substr(1)); ++i)
                notes.insert(notes.end(), part.begin(), part.end());
        } else {
            notes.push_back(word);
        }
    }
    return notes;
}

} // namespace

void openRecordings(const std::string& folder) {
    recordings = folder;
}

std::string playSound(const std::vector<std::string>& words) {
    constexpr double SOFTEST = -24;
    constexpr double LOUDEST = -12;
    const double loudness = std::stod(words.at(0));
    if (loudness < SOFTEST || loudness > LOUDEST)
        throw std::runtime_error("a sound's loudness lies between -24 and -12 dB");

    Samples all;
    for (size_t i = 1; i < words.size(); ++i) {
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
    all = levelled(std::move(all), loudness);
    constexpr double MAY_BE_LOST = 6;
    if (const double lost = loudnessOf(all) - loudnessOf(all, Speaker::PHONE); lost > MAY_BE_LOST)
        throw std::runtime_error("on a phone it loses " + std::to_string(int(lost)) + " dB: add a voice above 450 Hz");
    while (all.size() > 1000 && std::abs(all.back()) < 0.0008f)
        all.pop_back();
    endSoftly(all);
    return ogg(all);
}

std::string playMusic(const std::vector<std::vector<std::string>>& voices) {
    constexpr double LOUDNESS = -16;
    // The game begins a piece again this long before its end (music.txt); both must play the same there. The first beat
    // comes a little later, so that no note is struck twice.
    constexpr float OVERLAP = 0.25f;
    constexpr float BEFORE_FIRST_BEAT = 0.3f;

    Samples all;
    float end = 0;
    Noise hand; // Nobody strikes twice alike.
    for (const auto& words : voices) {
        if (words.size() < 4)
            throw std::runtime_error("a voice needs its speed, instrument, volume and notes");
        const float beat = 60 / std::stof(words[0]);
        const Instrument& instrument = instrumentOf(words[1]);
        const float volume = std::stof(words[2]);
        float start = 0;
        for (const std::string& word : unfolded({words.begin() + 3, words.end()})) {
            const bool isBroken = word[0] == '~';
            const size_t colon = word.find(':');
            const float seconds = beat * (colon == std::string::npos ? 1 : std::stof(word.substr(colon + 1)));
            const auto pitches = split(word.substr(isBroken, colon - isBroken));
            const float step = isBroken ? seconds / float(pitches.size()) : 0;
            float at = start;
            for (const std::string& pitch : pitches) {
                if (pitch != "-")
                    add(all,
                        instrument.play(
                            {pitchOf(pitch), pitchOf(pitch), (isBroken ? step : seconds) + instrument.ringing}),
                        volume * (1 + 0.15f * hand.next()), at + 0.008f * (1 + hand.next()));
                at += step;
            }
            start += seconds;
        }
        if (end != 0 && std::abs(start - end) > 0.01f)
            throw std::runtime_error("a voice of " + words[1] + " lasts " + std::to_string(start / beat) +
                                     " beats, the first one " + std::to_string(end / beat));
        end = start;
    }
    addRoom(all, 0.6f);
    all = levelled(std::move(all), LOUDNESS);

    // What still rings at the end is heard at the beginning.
    const auto length = size_t(end * RATE);
    Samples round(length + size_t(OVERLAP * RATE), 0);
    const size_t before = size_t(BEFORE_FIRST_BEAT * RATE);
    for (size_t i = 0; i < all.size(); ++i)
        round[(i + before) % length] += all[i];
    std::copy_n(round.begin(), round.size() - length, round.begin() + ptrdiff_t(length));
    endSoftly(round);
    return ogg(round);
}

} // namespace sandbox::content
