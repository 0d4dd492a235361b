#pragma once

#include "proto/Tables.h"

namespace proto::main::dictionaryData {
class PowerFormula;
}

namespace game::data {

/// Skills that grow with a player's power.
class PowerFormulas {
public:
    using Formulas = proto::RecordList<proto::main::dictionaryData::PowerFormula>;

    /// What one formula gives for this much power.
    static int calculate(const proto::main::dictionaryData::PowerFormula& formula, int power);
    /// Adds to the changes of skills what comes of the change of power.
    static void addDeltaCalculatedSkills(
        const Formulas& formulas, std::vector<int>& deltaSkills, int currentPower, int newPower);
};

} // namespace game::data
