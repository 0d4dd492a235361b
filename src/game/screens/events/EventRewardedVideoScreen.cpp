#include "game/screens/events/EventRewardedVideoScreen.h"

#include "corelib/Logger.h"
#include "game/managers/AdvertisingManager.h"

namespace game::screens {

void EventRewardedVideoScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    EventWithRewardsScreen::applyParams(params);
    managers::AdvertisingManager::getInstance().processVideoRewardDataFromServer();
    if (!event())
        return;
    corelib::Properties properties;
    addReceived(properties, getRewards());
    const auto& words = event()->userEvent().str_params();
    if (!words.empty() && !words[0].empty()) {
        const auto about = corelib::Value::parseJson(words[0]);
        if (!about || !about->object())
            corelib::Logger::logWarning(this, "what the advert says of itself can't be read");
        else
            for (const auto& [key, value] : *about->object())
                properties.set("ad." + key, value);
    }
    count("rewarded video", properties);
}

} // namespace game::screens
