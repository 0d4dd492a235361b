#include "game/data/PowerFormulas.h"

#include "proto/Amounts.h"
#include "proto/dictionary/duel.pb.h"

#include <cmath>

namespace game::data {

int PowerFormulas::calculate(const proto::main::dictionaryData::PowerFormula& formula, int power) {
    if (formula.power_divider() == 0)
        return 0;
    const double quotient = std::floor((double(power) + formula.extra_power()) / formula.power_divider());
    return int(uint32_t(int64_t(quotient) * formula.userskill_coeff())); // The low 32 bits count.
}

void PowerFormulas::addDeltaCalculatedSkills(
    const Formulas& formulas, std::vector<int>& deltaSkills, int currentPower, int newPower) {
    for (const auto& formula : formulas) {
        const int64_t delta = int64_t(calculate(*formula, newPower)) - calculate(*formula, currentPower);
        if (delta != 0)
            proto::Amounts::add(deltaSkills, formula->calc_userskill_id(), int(uint32_t(delta)));
    }
}

} // namespace game::data
