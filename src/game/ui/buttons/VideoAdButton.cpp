#include "game/ui/buttons/VideoAdButton.h"

#include "corelib/StringUtil.h"
#include "game/data/RewardsUtils.h"
#include "game/dictionary/Texts.h"
#include "game/managers/AdvertisingManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/resources/ResourcesView.h"
#include "game/ui/text/GameTextField.h"
#include "proto/Amounts.h"
#include "proto/common.pb.h"
#include "toolkit/component/TiledBgGroup.h"

namespace game::ui {

using Kind = proto::common::reward::Id;
using managers::AdvertisingManager;
using toolkit::HorizontalAlign;

namespace {

constexpr double HEIGHT = 168; // As high as the button beside which it mostly stands.
constexpr double RIM_ACROSS = 9;
constexpr double RIM_DOWN = 12;
constexpr double CONTENT_MARGIN = 24;
constexpr double TEXT_GAP = 8;
constexpr double RESOURCES_GAP = -5;

constexpr TextFormat CAPTION_FORMAT = BitmapTextFormats::MEDIUM_30_GRADIENT;
constexpr TextFormat REWARD_FORMAT = BitmapTextFormats::MEDIUM_40_GRADIENT;

std::string describe(int value, const std::string& formsKey) {
    return (value > 0 ? "+" : "") + std::to_string(value) + " " +
           corelib::StringUtil::declension(std::abs(value), getText(formsKey));
}

/// Tickets or minutes: a number and its unit.
std::string describe(const std::vector<proto::common::Reward>& rewards) {
    for (const auto& reward : rewards) {
        const int value = proto::Amounts::at(reward.params(), 1);
        if (reward.reward_id() == Kind::GIVE_SLOT_MACHINE_TICKETS)
            return describe(value, "slot_machine_tickets.declensions");
        if (reward.reward_id() == Kind::UNLOCKABLE_CONTAINER_ADVANCED)
            return describe(value, "interval.declensions.minute");
    }
    return {};
}

} // namespace

void VideoAdButton::createChildren() {
    PlainButton::createChildren();
    const auto frame = add<toolkit::TiledBgGroup>(textureOf("video_ad_button"), 65, -1, 62, 20);
    frame->setHeight(HEIGHT);
    frame->setHAlign(HorizontalAlign::CENTER);
    frame->setVAlign(toolkit::VerticalAlign::CENTER);
    frame->place(toolkit::Anchor::CENTER, {-RIM_ACROSS, -RIM_ACROSS, -RIM_DOWN, -RIM_DOWN});

    const auto column = frame->add<toolkit::VerticalGroup>(0, HorizontalAlign::CENTER);
    column->margin().setTo(CONTENT_MARGIN, CONTENT_MARGIN, 0, 0);
    addReward(*column);
    column->add<GameTextField>(CAPTION_FORMAT, "video_ad_button");
}

void VideoAdButton::addReward(toolkit::VerticalGroup& column) {
    const auto rewards = AdvertisingManager::getRewardsForPlace(_place);
    const std::string words = describe(rewards);
    auto resources = data::RewardsUtils::getResourcesData(rewards);
    resources.isReward = true;
    if (!words.empty()) {
        column.setGap(TEXT_GAP);
        column.add<GameTextField>(REWARD_FORMAT)->setText(words);
    } else if (!resources.isZero()) {
        column.setGap(RESOURCES_GAP);
        column.add<ResourcesView>(BitmapTextFormats::MEDIUM_50_GRADIENT, ResourcesView::Icon::MEDIUM)
            ->setResources(resources);
    }
}

void VideoAdButton::handleTriggered() {
    PlainButton::handleTriggered();
    AdvertisingManager::getInstance().watchVideoAtPlace(_place);
    removeFromParent(true);
}

} // namespace game::ui
