#pragma once

#include "game/combat/model/FieldModel.h"
#include "tests/game/main/ClientTest.h"

#include <optional>

namespace tests {

/// A client whose player duels by touches alone.
class DuelClient : public ClientTest {
protected:
    static std::string screen();
    static bool isInGame();

    /// From the home screen, until the duel is there.
    void enterArena();
    /// Drags a stone to where it makes a line, if the field takes it now. Nothing happens while it is not his turn.
    void makeMove();
    /// One second after another, with a move whenever there can be one. False when it never ends.
    bool playToTheEnd(const std::function<void()>& eachSecond = {});
    void leaveResult();

private:
    using Move = std::pair<game::combat::Position, game::combat::Position>;
    static std::optional<Move> findMove(const game::combat::FieldModel& field);
};

/// The first view of this class on the stage; null when there is none.
template <class View>
View* findView(const display::Container& container) {
    for (const auto& child : container.children()) {
        if (auto* view = dynamic_cast<View*>(child.get()))
            return view;
        const auto* inner = dynamic_cast<const display::Container*>(child.get());
        if (View* view = inner ? findView<View>(*inner) : nullptr)
            return view;
    }
    return nullptr;
}

} // namespace tests
