#pragma once

#include "game/core/GameManager.h"

#include <map>
#include <string>
#include <vector>

namespace game::managers {

/// Players whose number lies between the bounds see the variant of this name.
struct ABTestRange {
    int lowerBound = 0;
    int upperBound = 0;
    std::string name;
};

/// Gives each player one of the variants that are being compared, by a number from 1 to 100 that the server has
/// assigned.
class ABTestsManager : public GameManager {
public:
    static ABTestsManager& getInstance();

    bool isInRange(int lowerBound, int upperBound) const;

    void addExperimentRange(const std::string& experiment, ABTestRange range);
    void resetExperiment(const std::string& experiment) { _rangeListsByExperiment.erase(experiment); }
    /// The first that fits. Throws when there is none.
    const ABTestRange& getExperimentRange(const std::string& experiment) const;

    void activate() override;

protected:
    ABTestsManager() = default;

private:
    bool executeDebugCommand(const std::vector<std::string>& arguments);

    int _aBTestNumber = 0;
    std::map<std::string, std::vector<ABTestRange>> _rangeListsByExperiment;
};

} // namespace game::managers
