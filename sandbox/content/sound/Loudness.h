#pragma once

#include "sandbox/content/sound/Instruments.h"

namespace sandbox::content {

/// What plays it: earphones, or the small loudspeaker of a phone, which gives little below 450 Hz.
enum class Speaker { FULL, PHONE };

/// How loud the loudest tenth of a second is to the ear, in dB below full scale: K-weighted as in ITU-R BS.1770.
double loudnessOf(const Samples& samples, Speaker speaker = Speaker::FULL);

/// As loud as that. What would stand out is bent: nothing in a file comes near full scale, since others play beside it.
Samples levelled(Samples samples, double loudness);

} // namespace sandbox::content
