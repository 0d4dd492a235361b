#pragma once

#include "platform/Events.h"

namespace game::core {

/// What the player is busy with. Others wait for it to end before they come with news.
class UserState : public platform::EventDispatcher {
public:
    static constexpr std::string_view CHANGE = "change";

    bool isInitializing() const { return _isInitializing; }
    void setInitializing(bool is) { set(_isInitializing, is); }
    bool isInIntro() const { return _isInIntro; }
    void setInIntro(bool is) { set(_isInIntro, is); }
    bool isInCombat() const { return _isInCombat; }
    void setInCombat(bool is) { set(_isInCombat, is); }

    bool isIdle() const { return !_isInitializing && !_isInIntro && !_isInCombat; }
    /// "initializing, inCombat", or "idle".
    std::string text() const;

protected:
    UserState() = default;

private:
    void set(bool& flag, bool value);

    bool _isInitializing = false;
    bool _isInIntro = false;
    bool _isInCombat = false;
};

} // namespace game::core
