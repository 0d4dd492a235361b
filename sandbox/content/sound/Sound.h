#pragma once

#include <string>
#include <vector>

namespace sandbox::content {

/// Where the free recordings lie.
void openRecordings(const std::string& folder);

/// Plays the words of a line of sounds.list on instruments of our own, in a small room. Gives an Ogg file.
///
/// First comes how loud it is (README.md tells the measure), then voices, parted by "+"; each is an instrument, its
/// pitch, seconds and volume beside the others, and perhaps when it begins and how long after each other several
/// pitches sound: `harp C5,E5,G5 0.8 0.5 0.1 0.07`. A pitch is a note, or a frequency; "200>900" glides. `recording
/// sword-1 0.4 0.6` is one of the free recordings, its first seconds or with 0 all of it.
std::string playSound(const std::vector<std::string>& words);

/// Plays the voices of a piece of music together. Gives an Ogg file. Each voice tells its beats a minute, an
/// instrument, its volume and the notes, one beat long or as many as they say. `D4:2 D4,A4 ~D4,A4,D5,A4:4 -` is a long
/// note, a chord, a broken one, and a rest; `[ D4 E4 ]3` is played thrice.
///
/// A piece goes on for ever: its end leads into its beginning. Nothing may begin within its last beat.
std::string playMusic(const std::vector<std::vector<std::string>>& voices);

} // namespace sandbox::content
