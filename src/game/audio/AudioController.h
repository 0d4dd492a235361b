#pragma once

#include "platform/Callback.h"

namespace game::audio {

/// Whether music and sounds may be heard: the player has a switch for each, and in the background both are silent.
class AudioController {
public:
    /// Silence in the background, from now on.
    static void init();

    using AllowedChanged = platform::Callback<void(bool isAllowed)>;
    /// Reads the switch. The handler hears whenever something changes in what is allowed.
    static void initMusic(AllowedChanged handler);
    static void initSound(AllowedChanged handler);

    // The switches as the player set them.
    static bool getMusicEnabled();
    static void setMusicEnabled(bool isEnabled);
    static bool getSoundEnabled();
    static void setSoundEnabled(bool isEnabled);

    // What counts for whoever plays.
    static bool isMusicAllowed();
    static bool isSoundAllowed();

    static void setAllowAudio(bool isAllowed);
};

} // namespace game::audio
