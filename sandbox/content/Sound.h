#pragma once

#include <string>
#include <vector>

namespace sandbox::content {

/// Plays the words of a line of sounds.list on instruments of our own, in a small room. Gives a WAV file.
///
/// Voices are parted by "+"; each is an instrument, its pitch, seconds and volume, and perhaps when it begins and how long
/// after each other several pitches sound: `harp C5,E5,G5 0.8 0.5 0.1 0.07`. A pitch is a note, or a frequency; "200>900"
/// glides.
std::string playSound(const std::vector<std::string>& words);

} // namespace sandbox::content
