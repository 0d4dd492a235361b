#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>
#include <vector>

namespace platform {

/// Chooses the one finger that plays: the game knows one touch at a time, and whoever holds a phone has a thumb or the
/// heel of his hand on its screen, too. One that only lies there may rest, or hold a stone and think: it keeps its
/// place until another one taps or moves. The heel of a hand comes and stays. A thumb at the edge holds no stone: who
/// touches further in plays at once.
class PlayingFinger {
public:
    /// What the chosen finger does, as `PointerEvent` names it. Places are parts of the window, from 0 to 1.
    using Listener = std::function<void(std::string_view type, double x, double y)>;

    explicit PlayingFinger(Listener listener) : _listener(std::move(listener)) {}

    void handle(std::string_view type, int64_t id, double x, double y);
    /// Nobody will tell how those end that are down now.
    void forget() { _chosen.reset(), _others.clear(); }

private:
    struct Finger {
        int64_t id = 0;
        double x = 0; ///< Where it lies, or came down.
        double y = 0;
        int64_t since = 0;
        int64_t busyUntil = 0; ///< So long nobody takes its place.

        bool isAway(double toX, double toY) const;
        bool isAtEdge() const;
    };

    static bool isHolding(const Finger& resting, const Finger& other);
    bool isPlaying(const Finger& other, std::string_view type, double x, double y) const;
    void press(Finger finger);
    void move(double x, double y);
    void release(double x, double y);

    Listener _listener;
    std::optional<Finger> _chosen;
    std::vector<Finger> _others; ///< Came down while there was a chosen one, and have done nothing yet.
};

} // namespace platform
