#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace game::core {

/// Keeps the game from taking touches for as long as it lives, perhaps behind the waiting screen. Whoever waits for
/// something holds one as a field: it is given back however the waiting ends.
class InputLock {
public:
    InputLock() = default;
    explicit InputLock(std::shared_ptr<void> hold) : _hold(std::move(hold)) {}

    void release() { _hold.reset(); }
    explicit operator bool() const { return _hold != nullptr; }

private:
    std::shared_ptr<void> _hold;
};

/// All locks that are held. Tells when the game may be touched and when the waiting screen belongs there.
class InputLocks {
public:
    struct State {
        bool isTouchable = true;
        bool isWaitingShown = false;
        friend bool operator==(const State&, const State&) = default;
    };
    explicit InputLocks(std::function<void(State)> changed = {})
        : _shared(std::make_shared<Shared>(std::move(changed))) {}

    /// `isKept`: it survives `releaseAll()`, which ends what is left over from a session.
    [[nodiscard]] InputLock lock(bool withWaitingScreen = false, bool isKept = false) {
        auto hold = std::make_shared<Hold>(_shared, withWaitingScreen, isKept);
        _shared->holds.push_back(hold.get());
        _shared->tell();
        return InputLock(std::move(hold));
    }
    /// Their holders keep handles that hold nothing any more.
    void releaseAll() {
        std::erase_if(_shared->holds, [](const Hold* hold) { return !hold->isKept; });
        _shared->tell();
    }
    State state() const { return _shared->state(); }

private:
    struct Hold;
    struct Shared {
        explicit Shared(std::function<void(State)> handler) : changed(std::move(handler)) {}

        State state() const {
            State now{holds.empty(), false};
            for (const Hold* hold : holds)
                now.isWaitingShown |= hold->withWaitingScreen;
            return now;
        }
        void tell() {
            const State now = state();
            if (std::exchange(told, now) != now && changed)
                changed(now);
        }

        std::function<void(State)> changed;
        std::vector<const Hold*> holds;
        State told;
    };
    struct Hold {
        std::weak_ptr<Shared> shared;
        bool withWaitingScreen;
        bool isKept;

        Hold(std::weak_ptr<Shared> s, bool withWaiting, bool kept)
            : shared(std::move(s)), withWaitingScreen(withWaiting), isKept(kept) {}
        ~Hold() {
            if (const auto alive = shared.lock()) {
                std::erase(alive->holds, this);
                alive->tell();
            }
        }
    };

    std::shared_ptr<Shared> _shared;
};

} // namespace game::core
