#include "game/ui/buttons/VideoAdButton.h"

#include "corelib/StringUtil.h"
#include "game/data/RewardsUtils.h"
#include "game/dictionary/Texts.h"
#include "game/ui/GameImage.h"
#include "game/ui/resources/ResourcesView.h"
#include "proto/Amounts.h"
#include "proto/common.pb.h"
#include "toolkit/component/TiledBgGroup.h"

namespace game::ui {

using Kind = proto::common::reward::Id;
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

} // namespace

VideoAdButton::VideoAdButton(const data::RewardList& rewards, platform::Callback<void()> watch)
    : _resourcesReward(data::RewardsUtils::getResourcesData(rewards)), _watch(std::move(watch)) {
    _resourcesReward.isReward = true;
    for (const auto& entry : rewards.entries()) {
        const int value = proto::Amounts::at(entry.reward->params(), 1);
        if (!_textReward.empty())
            break;
        if (entry.reward->reward_id() == Kind::GIVE_SLOT_MACHINE_TICKETS)
            _textReward = describe(value, "slot_machine_tickets.declensions");
        else if (entry.reward->reward_id() == Kind::UNLOCKABLE_CONTAINER_ADVANCED)
            _textReward = describe(value, "interval.declensions.minute");
    }
}

void VideoAdButton::createChildren() {
    PlainButton::createChildren();
    const auto frame = add<toolkit::TiledBgGroup>(textureOf("video_ad_button"), 65, -1, 62, 20);
    frame->setHeight(HEIGHT);
    frame->setHAlign(HorizontalAlign::CENTER);
    frame->setVAlign(toolkit::VerticalAlign::CENTER);
    frame->place(toolkit::Anchor::CENTER, {-RIM_ACROSS, -RIM_ACROSS, -RIM_DOWN, -RIM_DOWN});

    _column = frame->add<toolkit::VerticalGroup>(0, HorizontalAlign::CENTER);
    _column->margin().setTo(CONTENT_MARGIN, CONTENT_MARGIN, 0, 0);
    addReward();
    _column->add<GameTextField>(CAPTION_FORMAT, "video_ad_button");
}

void VideoAdButton::addReward() {
    if (!_textReward.empty()) {
        _column->setGap(TEXT_GAP);
        _column->add<GameTextField>(REWARD_FORMAT)->setText(_textReward);
    } else if (!_resourcesReward.isZero()) {
        _column->setGap(RESOURCES_GAP);
        _column->add<ResourcesView>(BitmapTextFormats::MEDIUM_50_GRADIENT, ResourcesView::Icon::MEDIUM)
            ->setResources(_resourcesReward);
    }
}

void VideoAdButton::handleTriggered() {
    PlainButton::handleTriggered();
    _watch();
    removeFromParent(true);
}

} // namespace game::ui
