#include "game/combat/model/CellMatches.h"

#include "tests/game/combat/FieldStage.h"

#include <algorithm>

namespace tests {

using game::combat::CellMatches;
using game::combat::FieldModel;
using game::combat::Position;

class CellMatchesTest : public FieldStage {
protected:
    /// The stones of a swap that would pop, as a field: 1 where one stands.
    FieldModel matchesOf(const char* rows, Position one, Position other) {
        const FieldModel model = fieldOf(rows);
        sandbox::duel::Field marks;
        for (const Position place : CellMatches([&](Position at) { return model.cellId(at); }).findForSwap(one, other))
            marks.set({place.x, place.y}, 1);
        return fieldOf(marks);
    }
};

TEST_F(CellMatchesTest, marksWhatASwapWouldMatch) {
    EXPECT_EQ(matchesOf("......"
                        "......"
                        "..1..."
                        "..1..."
                        "113112"
                        "..1...",
                  {2, 0}, {2, 1}),
        fieldOf("......"
                "......"
                "..1..."
                "..1..."
                "11.11."
                "..1..."))
        << "A row and a column at once";
    EXPECT_EQ(matchesOf("......"
                        "......"
                        "......"
                        "..1..."
                        "..1..."
                        "..13..",
                  {2, 0}, {3, 0}),
        FieldModel())
        << "The place that it leaves doesn't count";
    EXPECT_EQ(matchesOf("......"
                        "......"
                        "......"
                        "......"
                        "1122.."
                        "..21..",
                  {2, 0}, {2, 1}),
        FieldModel())
        << "Two are no line";
    EXPECT_EQ(matchesOf("......"
                        "......"
                        "......"
                        "......"
                        "112..."
                        "221...",
                  {2, 0}, {2, 1}),
        fieldOf("......"
                "......"
                "......"
                "......"
                "111..."
                "111..."))
        << "Both stones make one";
}

TEST_F(CellMatchesTest, hintsPreferOneKind) {
    const FieldModel model = fieldOf("......"
                                     "......"
                                     "......"
                                     "......"
                                     "..2..3"
                                     "22.33.");
    EXPECT_FALSE(CellMatches([&](Position at) { return model.cellId(at); }).findBestHint(3)) << "Into nothing";
    const FieldModel full = fieldOf("......"
                                    "......"
                                    "......"
                                    "......"
                                    "..2..3"
                                    "221334");
    for (int i = 0; i < 20; ++i) {
        const auto hint = CellMatches([&](Position at) { return full.cellId(at); }).findBestHint(3);
        ASSERT_TRUE(hint);
        EXPECT_EQ(hint->cellId, 3);
        EXPECT_EQ(hint->from, Position(5, 1));
        EXPECT_EQ(hint->to, Position(5, 0));
    }
}

} // namespace tests
