#pragma once

#include <string>
#include <vector>

namespace sandbox::content {

constexpr int RATE = 44100;
using Samples = std::vector<float>;

/// What is to be heard: one pitch, or a glide from one to another.
struct Tone {
    float from;
    float to;
    float seconds;

    /// Frequency after a part of the time.
    float at(float part) const;
};

struct Instrument {
    Samples (*play)(const Tone&);
    float ringing = 0; ///< Seconds beyond a note's beats: strings and bells are not stopped.
};

/// harp, strings, horn, flute, bell, glass, drum; and for noises wind, stone, click.
const Instrument& instrumentOf(const std::string& name);

/// Chance, but the same at each build: from -1 to 1.
class Noise {
public:
    float next();

private:
    unsigned _state = 12345;
};

} // namespace sandbox::content
