#pragma once

#include "corelib/ServerTime.h"
#include "platform/Callback.h"

namespace toolkit {

using SecondsHandler = platform::Callback<void()>;

/// The one tick of a second that all running timers of the game share. It runs on the game's frame clock, and only
/// while somebody listens.
class TimeController {
public:
    /// The same handler is held once.
    static void addSecondsHandler(SecondsHandler handler);
    static void removeSecondsHandler(const SecondsHandler& handler);

    /// Calls once, at the first tick after the countdown has ended; of two countdowns the earlier one counts. A
    /// countdown that has ended already waits for the next tick too, or an answer of "0 seconds" would ask again
    /// without pause.
    static void registerCountdownCompleteHandler(SecondsHandler handler, const corelib::CountdownData& countdown);
    /// For a question to the server whose countdown this is. One of "0 seconds" says that there is nothing new yet: it
    /// is asked again after ten seconds.
    static void registerQuestion(SecondsHandler ask, const corelib::CountdownData& countdown);
    static void unregisterCountdownCompleteHandler(const SecondsHandler& handler);
    /// Only the new countdown counts, also when it is longer than the former one. Without seconds none does.
    static void replaceCountdown(const SecondsHandler& handler, int seconds);
    static void checkCompletedCountdown(bool addToLog = true);

    /// A game session has ended: nobody is called any more.
    static void stopAndClear();
};

} // namespace toolkit
