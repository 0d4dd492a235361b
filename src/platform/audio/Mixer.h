#pragma once

#include "platform/audio/Decoder.h"
#include "platform/audio/Recording.h"

#include <memory>
#include <mutex>
#include <span>

namespace platform {

/// Makes one stream of all that plays. The device calls `mix` on a thread of its own, where music is decoded too;
/// everything else is ours.
class Mixer {
public:
    static constexpr size_t MAX_VOICES = 30;

    /// Names what began to play; it may be over at any time. When too many play at once, the one that is nearest to its
    /// end gives way.
    int play(std::shared_ptr<const Recording> recording, double volume = 1, int fromMilliseconds = 0);
    void setVolume(int voice, double volume);
    void stop(int voice);

    void mix(int16_t* out, size_t frames);

private:
    struct Voice {
        int id;
        std::shared_ptr<const Recording> recording;
        size_t position;
        float volume; ///< Goes to `wanted` in small steps: a jump would be heard as a click.
        float wanted;
        bool isStopping = false;
        std::unique_ptr<Decoder> decoder = nullptr; ///< Of a recording that is still a file.
        std::vector<int16_t> piece = {};            ///< What came out of it last.
        size_t pieceBegin = 0;                      ///< In frames of the recording.

        size_t framesLeft() const { return recording->frames() - position; }
        bool isOver() const { return framesLeft() == 0 || (isStopping && volume == 0); }
        void addTo(std::span<float> sum);
        std::span<const int16_t> next();
    };
    Voice* find(int voice);

    std::mutex _mutex;
    std::vector<Voice> _voices;
    std::vector<float> _sum;
    int _lastId = 0;
};

} // namespace platform
