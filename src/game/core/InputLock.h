#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace game::core {

/// Keeps the game from taking touches for as long as it lives, perhaps behind the waiting screen. What moves holds one
/// as a field, and gives it back however it ends. Who waits for the server has a `Waiting`, which ends by itself.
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
        return hold(withWaitingScreen ? Kind::WAITING : Kind::LOCKED, isKept);
    }
    /// Locks nothing: while it lives, no waiting screen covers what the player reads meanwhile.
    [[nodiscard]] InputLock keepWaitingScreenAway() { return hold(Kind::READING, false); }
    /// Their holders keep handles that hold nothing any more.
    void releaseAll() {
        std::erase_if(_shared->holds, [](const Hold* hold) { return !hold->isKept; });
        _shared->tell();
    }
    State state() const { return _shared->state(); }

private:
    enum class Kind { LOCKED, WAITING, READING };
    struct Hold;
    struct Shared {
        explicit Shared(std::function<void(State)> handler) : changed(std::move(handler)) {}

        State state() const {
            const auto has = [&](Kind kind) {
                return std::any_of(holds.begin(), holds.end(), [&](const Hold* hold) { return hold->kind == kind; });
            };
            const bool isWaiting = has(Kind::WAITING);
            return {!isWaiting && !has(Kind::LOCKED), isWaiting && !has(Kind::READING)};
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
        Kind kind;
        bool isKept;

        Hold(std::weak_ptr<Shared> s, Kind k, bool kept) : shared(std::move(s)), kind(k), isKept(kept) {}
        ~Hold() {
            if (const auto alive = shared.lock()) {
                std::erase(alive->holds, this);
                alive->tell();
            }
        }
    };

    InputLock hold(Kind kind, bool isKept) {
        auto hold = std::make_shared<Hold>(_shared, kind, isKept);
        _shared->holds.push_back(hold.get());
        _shared->tell();
        return InputLock(std::move(hold));
    }

    std::shared_ptr<Shared> _shared;
};

} // namespace game::core
