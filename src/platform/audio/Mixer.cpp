#include "platform/audio/Mixer.h"

#include "platform/Error.h"

#include <algorithm>
#include <cmath>

namespace platform {

namespace {

constexpr float VOLUME_STEP = 1.0f / 256; // A frame: from silence to full in 6 ms.

/// What is too loud for the device comes ever nearer to its edge, but not there: cut off, it would crackle.
int16_t bent(float sample) {
    constexpr float KNEE = 20000;
    constexpr float ROOM = 32000 - KNEE;
    const float over = std::abs(sample) - KNEE;
    return int16_t(std::lround(over <= 0 ? sample : std::copysign(KNEE + ROOM * over / (ROOM + over), sample)));
}

} // namespace

int Mixer::play(std::shared_ptr<const Recording> recording, double volume, int fromMilliseconds) {
    const size_t begin = size_t(std::max(fromMilliseconds, 0)) * Recording::RATE / 1000;
    // A beginning has its own attack; the middle of a piece needs one.
    const float wanted = float(volume), first = begin == 0 ? wanted : 0;
    Voice voice{0, std::move(recording), 0, first, wanted};
    voice.position = voice.pieceBegin = std::min(begin, voice.recording->frames());
    if (voice.recording->file) {
        voice.decoder = std::make_unique<Decoder>(voice.recording->file);
        voice.decoder->seek(fromMilliseconds);
    }

    std::vector<Voice> over; // Freed by us, after the device's thread may go on.
    const std::scoped_lock lock(_mutex);
    const auto living = std::partition(_voices.begin(), _voices.end(), [](const Voice& v) { return v.isOver(); });
    over.assign(std::move_iterator(_voices.begin()), std::move_iterator(living));
    _voices.erase(_voices.begin(), living);
    if (_voices.size() == MAX_VOICES)
        _voices.erase(std::ranges::min_element(_voices, {}, &Voice::framesLeft));
    voice.id = ++_lastId;
    _voices.push_back(std::move(voice));
    return _lastId;
}

Mixer::Voice* Mixer::find(int id) {
    const auto voice = std::ranges::find(_voices, id, &Voice::id);
    return voice == _voices.end() ? nullptr : &*voice;
}

void Mixer::setVolume(int id, double volume) {
    const std::scoped_lock lock(_mutex);
    if (Voice* voice = find(id))
        voice->wanted = float(volume);
}

void Mixer::stop(int id) {
    const std::scoped_lock lock(_mutex);
    if (Voice* voice = find(id)) {
        voice->wanted = 0;
        voice->isStopping = true;
    }
}

void Mixer::mix(int16_t* out, size_t frames) {
    const std::scoped_lock lock(_mutex);
    _sum.assign(frames * Recording::CHANNELS, 0);
    for (Voice& voice : _voices)
        if (!voice.isOver())
            voice.addTo(std::span(_sum).first(std::min(frames, voice.framesLeft()) * Recording::CHANNELS));
    std::ranges::transform(_sum, out, bent);
}

void Mixer::Voice::addTo(std::span<float> sum) {
    const auto channels = size_t(recording->channels);
    const size_t right = channels - 1; // One channel is heard on both sides.
    while (!sum.empty()) {
        const auto in = next();
        const size_t frames = std::min(in.size() / channels, sum.size() / Recording::CHANNELS);
        if (frames == 0) {
            position = recording->frames(); // The file ended before its time.
            return;
        }
        for (size_t i = 0; i < frames; ++i) {
            volume += std::clamp(wanted - volume, -VOLUME_STEP, VOLUME_STEP);
            sum[i * 2] += float(in[i * channels]) * volume;
            sum[i * 2 + 1] += float(in[i * channels + right]) * volume;
        }
        position += frames;
        sum = sum.subspan(frames * Recording::CHANNELS);
    }
}

/// What comes from here on, as far as it is decoded.
std::span<const int16_t> Mixer::Voice::next() {
    const auto channels = size_t(recording->channels);
    if (!decoder)
        return std::span(recording->samples).subspan(position * channels);
    if (position == pieceBegin + piece.size() / channels) {
        piece.clear();
        pieceBegin = position;
        try {
            decoder->read(piece);
        } catch (const Error&) {
            piece.clear(); // Begun in the middle, damage may look worse than it did when all was read. It ends there.
        }
    }
    return std::span<const int16_t>(piece).subspan((position - pieceBegin) * channels);
}

} // namespace platform
