#pragma once

#include "proto/Tables.h"

namespace proto::main::dictionaryData {
class PowerFormula;
}

namespace proto {

/// Skills that grow with a player's power.
class PowerFormulas {
public:
    using Formulas = RecordList<main::dictionaryData::PowerFormula>;

    /// What one formula gives for this much power.
    static int calculate(const main::dictionaryData::PowerFormula& formula, int power);
    /// Adds to the changes of skills what comes of the change of power.
    static void addDeltaCalculatedSkills(const Formulas& formulas, std::vector<int>& deltaSkills, int currentPower,
                                         int newPower);
};

} // namespace proto
