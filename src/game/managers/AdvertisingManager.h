#pragma once

#include "game/core/GameManager.h"
#include "game/core/Waiting.h"

#include <string>
#include <vector>

namespace proto::common {
class Reward;
}
namespace platform {
class ServiceEvent;
}

namespace game::managers {

/// Lets the player watch videos for a reward, at the places of `data::VideoAdPlaces`. The reward comes from the server,
/// which hears of it from the adverts' network; until then the game waits. Where the device has no such service, no
/// video is ever offered.
class AdvertisingManager : public GameManager {
public:
    /// There may be a video now, or none any more.
    static constexpr std::string_view EVENT_VIDEO_AD_CHANGED = "video_ad_changed";

    static AdvertisingManager& getInstance();

    /// The player of a new session, who will be rewarded.
    void initialize(int userId);

    bool canWatchVideoAtPlace(const std::string& place) const;
    void watchVideoAtPlace(const std::string& place);
    /// The server has announced the reward.
    void processVideoRewardDataFromServer();

    /// What a video promises there; the server decides what it gives.
    static std::vector<proto::common::Reward> getRewardsForPlace(const std::string& place);

protected:
    AdvertisingManager() = default;

private:
    void listenTo(platform::EventDispatcher& service);
    void handleNotice(const platform::ServiceEvent& notice);
    void offerAnew();
    void endWait();

    core::Waiting _awaitedReward;
};

} // namespace game::managers
