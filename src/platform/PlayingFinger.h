#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>
#include <vector>

namespace platform {

/// Chooses the one finger that plays: the game knows one touch at a time, and whoever holds a phone has a thumb or the
/// heel of his hand on its screen, too.
///
/// The first finger plays until it lifts, or only lies there while another one taps or moves. Who has moved something,
/// a stone say, may hold it and think: whatever comes down meanwhile is a hand that rests. But who lies at the edge
/// holds the phone, and whoever touches further in plays at once.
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
        int64_t id;
        double x; ///< Where it lies.
        double y;
        int64_t since;          ///< It came down, or moved there.
        bool isHolding = false; ///< What it has moved.

        bool isAway(double toX, double toY) const;
        bool isAtEdge() const;
        bool isThinking() const;
        bool isResting() const;
    };

    static bool isPlaying(const Finger& other, std::string_view type, double x, double y);
    void press(Finger finger);
    void move(double x, double y);
    void release(double x, double y);

    Listener _listener;
    std::optional<Finger> _chosen;
    std::vector<Finger> _others; ///< Came down beside it, and have neither moved nor lifted.
};

} // namespace platform
