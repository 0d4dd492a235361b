#pragma once

#include "game/combat/CombatView.h"
#include "game/combat/tutorial/TutorialHintParameters.h"
#include "game/combat/tutorial/TutorialObjectSwapper.h"
#include "game/combat/tutorial/TutorialText.h"

namespace game::combat {

/// One thing that the tutorial teaches: says a text, lifts what the player should look at or use above the veil, and
/// waits until he has. Its end gives back all that it has taken, however it comes.
class TutorialHint : public toolkit::SimpleGroup {
public:
    static constexpr std::string_view CLOSE = "close";
    /// Its record makes no sense. Data: why (std::string).
    static constexpr std::string_view FAILED = "failed";

    const TutorialHintParameters::Record& record() const { return _record; }
    /// Once it lies above the veil.
    void show() { attempt({this, &TutorialHint::teach}); }

protected:
    /// The text's box stands in the middle, or below the field.
    enum class TextPlace { MIDDLE, BELOW };

    TutorialHint(const TutorialHintParameters::Record& record, std::shared_ptr<CombatView> combatView, std::string kind,
        std::vector<std::string> parameterNames, TextPlace textPlace);
    void initInstance() override;
    void createChildren() override;
    void destroy() override;

    virtual void teach() = 0;
    /// Whatever fails in it is told by `FAILED`.
    void attempt(const platform::Callback<void()>& step);
    /// Says the text; the first parameter tells who speaks.
    void say();
    void finish() { dispatchEventWith(CLOSE); }

    CombatView& combatView() const { return *_combatView; }
    std::shared_ptr<PlayerView> player(bool isLeft) const;
    const TutorialHintParameters& parameters() const { return _parameters; }
    TutorialObjectSwapper& swapper() const { return *_swapper; }
    TutorialText& text() const { return *_text; }

    /// Above all that is lifted, below the text.
    template <class Pointer>
    std::shared_ptr<Pointer> addPointer() {
        auto pointer = platform::create<Pointer>();
        pointer->place(toolkit::Anchor::TOP_LEFT);
        addChildAt(pointer, childIndex(*_text));
        return pointer;
    }

private:
    TutorialHintParameters::Record _record;
    std::shared_ptr<CombatView> _combatView;
    TutorialHintParameters _parameters;
    TextPlace _textPlace;
    std::shared_ptr<TutorialObjectSwapper> _swapper;
    std::shared_ptr<TutorialText> _text;
};

} // namespace game::combat
