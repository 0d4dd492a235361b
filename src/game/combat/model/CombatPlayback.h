#pragma once

#include "display/FrameClock.h"
#include "game/combat/model/ICombatView.h"
#include "platform/Guard.h"

namespace game::combat {

/// Lets the duel's view show one thing at a time, and asks for the next when that has been seen.
///
/// Nothing stops it for good: what a view was to show that is missing, dies or never answers counts as shown.
class CombatPlayback : public platform::Object {
public:
    /// Begins the next thing, whatever it is. False when there is none, or when it waits for what is playing.
    using PlayNext = platform::Callback<bool()>;

    void setView(const std::shared_ptr<ICombatView>& view) { _view = view; }
    /// An error of the picture must not stop the duel.
    template <class... Taken, class... Given>
    void tell(void (ICombatView::*method)(Taken...), Given&&... given) const {
        if (const auto listening = view())
            platform::Guard::run([&] { (listening.get()->*method)(std::forward<Given>(given)...); });
    }
    /// Unless nothing is to be shown.
    template <class... Taken, class... Given>
    void show(void (ICombatView::*method)(Taken...), Given&&... given) const {
        if (!_isSkipping)
            tell(method, std::forward<Given>(given)...);
    }

    /// From here on something is playing, until the last copy of the step is gone at the latest.
    PlaybackStep begin(const std::string& source, std::function<void()> shown = {}, double morePatience = 0);
    bool isPlaying() const { return _playing != nullptr; }
    /// Plays on if nothing is playing.
    void advance();
    /// All that waits is played without being shown. False within something that is being shown right now.
    bool skip();
    bool isSkipping() const { return _isSkipping; }

protected:
    explicit CombatPlayback(PlayNext playNext) : _playNext(std::move(playNext)) {}
    void destroy() override;

private:
    struct Playing {
        std::string source;
        std::function<void()> shown;
    };

    /// Null when there is none.
    std::shared_ptr<ICombatView> view() const;
    bool isSeen() const;
    void complete(const std::shared_ptr<Playing>& playing);

    PlayNext _playNext;
    std::weak_ptr<ICombatView> _view;
    std::shared_ptr<Playing> _playing; ///< Null when nothing is. Answers to an earlier one are late.
    display::Scheduled _patience;
    bool _isAdvancing = false;
    bool _mustAdvanceAgain = false;
    bool _isSkipping = false;
};

} // namespace game::combat
