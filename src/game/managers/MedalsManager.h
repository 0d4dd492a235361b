#pragma once

#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"

#include <map>

namespace proto::main {
class MedalStateChangedEvent;
namespace dictionaryData {
class medal_MedalRank;
}
} // namespace proto::main

namespace game::managers {

/// The medals that the player has reached, and the rewards that wait with them.
class MedalsManager : public GameManager {
public:
    /// With the medal's id.
    static constexpr std::string_view MEDAL_CHANGED = "medalChanged";

    using MedalRank = std::shared_ptr<const proto::main::dictionaryData::medal_MedalRank>;

    static MedalsManager& getInstance();

    struct MedalState {
        int rankId = 0;
        bool isRewardTaken = true;
        friend bool operator==(const MedalState&, const MedalState&) = default;
    };
    const std::map<int, MedalState>& medalsById() const { return _medalsById; }
    int completedMedals() const;
    ManagerChangesIndicator& hasMedalRewardsIndicator() { return *_medalRewardsIndicator; }
    int getMedalRankId(int medalId) const;
    MedalRank getCurrentMedalRank(int medalId) const;
    /// The current one when there is none above it.
    MedalRank getNextMedalRank(int medalId) const;
    bool isMedalCompleted(int medalId) const;
    bool medalHasRewards(int medalId) const;
    void requestTakeMedalReward(int medalId, Handler failed);

protected:
    MedalsManager() = default;
    void handleInit() override;

private:
    void readStartInfo();
    void handleMedalChanged(const proto::main::MedalStateChangedEvent& event);
    void updateIndicator();

    std::map<int, MedalState> _medalsById;
    std::shared_ptr<ManagerChangesIndicator> _medalRewardsIndicator = platform::create<ManagerChangesIndicator>();
};

} // namespace game::managers
