#include "game/managers/ABTestsManager.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "game/managers/TriggersManager.h"
#include "platform/Error.h"
#include "platform/formats/NumberText.h"

#include <algorithm>

namespace game::managers {

using corelib::Logger;

ABTestsManager& ABTestsManager::getInstance() {
    static const auto instance = platform::create<ABTestsManager>();
    return *instance;
}

void ABTestsManager::activate() {
    _aBTestNumber = TriggersManager::getInstance().getTriggerValue(TriggerConsts::A_B_TEST_NUMBER);
    corelib::Console::setTagColorBySource(this, 0x99FF00);
    corelib::DebugCommand::registerCallback("abtest", {this, &ABTestsManager::executeDebugCommand});
}

bool ABTestsManager::isInRange(int lowerBound, int upperBound) const {
    return _aBTestNumber >= lowerBound && _aBTestNumber <= upperBound;
}

void ABTestsManager::addExperimentRange(const std::string& experiment, ABTestRange range) {
    _rangeListsByExperiment[experiment].push_back(std::move(range));
}

const ABTestRange& ABTestsManager::getExperimentRange(const std::string& experiment) const {
    const auto ranges = _rangeListsByExperiment.find(experiment);
    if (ranges == _rangeListsByExperiment.end())
        throw platform::Error("Experiment " + experiment + " not found.");
    for (const auto& range : ranges->second) {
        if (isInRange(range.lowerBound, range.upperBound))
            return range;
    }
    throw platform::Error("Range for experiment " + experiment + " not found.");
}

bool ABTestsManager::executeDebugCommand(const std::vector<std::string>& arguments) {
    if (arguments.empty() || arguments[0] == "-1") {
        Logger::logInfo(this, "Current A/B Test number is " + std::to_string(_aBTestNumber));
        return true;
    }
    _aBTestNumber = std::clamp(platform::parseInt(arguments[0]), 1, 100);
    Logger::logInfo(this, "A/B Test number changed to " + std::to_string(_aBTestNumber));
    return true;
}

} // namespace game::managers
