#include "game/screens/medals/MedalInfo.h"

#include "game/managers/MedalsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/progress/GreenProgressBarWithText.h"
#include "game/ui/rewards/RewardItemViewsProvider.h"
#include "game/ui/rewards/RewardSlot.h"
#include "game/ui/text/BoxedTextField.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"

#include <algorithm>

namespace game::screens {

using managers::MedalsManager;
using managers::TriggersManager;
using toolkit::HorizontalAlign;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr double HEIGHT = 760;
constexpr double TEXT_WIDTH = 380;
constexpr double WORDS_GAP = 10;
constexpr double REWARDS_GAP = 15;

std::shared_ptr<toolkit::SimpleGroup> addBand(toolkit::Group& column, double height) {
    const auto band = column.add<toolkit::SimpleGroup>();
    band->setHeight(height);
    band->fillWidth();
    return band;
}

/// Many words take more of the card, and are written smaller beyond that.
void addWords(
    toolkit::Group& column, double height, double maxHeight, const ui::TextFormat& format, const std::string& words) {
    const auto band = addBand(column, height);
    const auto text = band->add<ui::BoxedTextField>(TEXT_WIDTH, maxHeight, format.centred());
    text->setText(words);
    text->center();
    band->setHeight(std::max(height, text->height() + WORDS_GAP));
}

} // namespace

void MedalInfo::initInstance() {
    SimpleGroup::initInstance();
    setSize(WIDTH, HEIGHT);
    MedalsManager::getInstance().addEventListener(MedalsManager::MEDAL_CHANGED, {this, &MedalInfo::handleMedalChanged});
}

void MedalInfo::setNear(bool isNear) {
    if (isNear && childCount() == 0)
        fillCard();
    else if (!isNear)
        removeAllChildren(true);
}

void MedalInfo::fillCard() {
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"))->fill().onLayer(1);

    const auto column = add<toolkit::VerticalGroup>(0, HorizontalAlign::CENTER);
    column->fillWidth().center().onLayer(2);
    addWords(*column, 70, 60, BitmapTextFormats::MEDIUM_36_WHITE, _medal->title());
    _levelText = column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_LIGHT_GRAY);
    addBand(*column, 250)->add<ui::RecordImage>(_medal->icon())->center();
    addWords(*column, 100, 140, BitmapTextFormats::MEDIUM_30_LIGHT_GRAY, _medal->description());
    _rewardsGroup = column->add<toolkit::HorizontalGroup>(REWARDS_GAP);
    _footer = addBand(*column, 120);
    updateInfo();
}

void MedalInfo::destroy() {
    _waiting.end();
    SimpleGroup::destroy();
}

void MedalInfo::updateInfo() {
    const auto& medals = MedalsManager::getInstance();
    const int medalId = _medal->medal_id();
    const int reached = medals.getMedalRankId(medalId);
    const bool hasRewards = medals.medalHasRewards(medalId);
    const auto rank = hasRewards ? medals.getCurrentMedalRank(medalId) : medals.getNextMedalRank(medalId);
    const int level = hasRewards ? reached : std::min(reached + 1, _medal->medal_ranks_size());
    _levelText->setTextKey("medals.level", std::to_string(level));

    _rewardsGroup->removeAllChildren(true);
    _footer->removeAllChildren(true);
    if (!rank)
        return;
    ui::RewardItemViewsProvider views(rank->rewards());
    while (views.length() > 0)
        _rewardsGroup->add<ui::RewardSlot>(views.createNextView());

    if (hasRewards) {
        _takeButton = _footer->add<ui::SmallGreenTextButton>();
        _takeButton->setTextKey("medals.take_rewards");
        _takeButton->center();
        _takeButton->addEventListener(ui::SmallGreenTextButton::TRIGGERED, {this, &MedalInfo::takeReward});
    } else if (rank->rank_id() == reached) {
        _footer->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "medals.completed")->center();
    } else if (rank->restrictions_size() > 0) {
        const auto& aim = rank->restrictions(0);
        const auto progress = _footer->add<ui::GreenProgressBarWithText>("medals.progressbar");
        progress->showValue(TriggersManager::getInstance().getTriggerValue(aim.trigger_id()), aim.lower_bound());
        progress->center();
    }
}

/// The answer only says yes: that the medal has moved on comes as an event.
void MedalInfo::takeReward() {
    const platform::Callback<void()> letGo{this, [this] {
                                               _waiting.end();
                                               _takeButton->setEnabled(true);
                                           }};
    _takeButton->setEnabled(false);
    _waiting.begin(letGo);
    MedalsManager::getInstance().requestTakeMedalReward(_medal->medal_id(), letGo);
}

void MedalInfo::handleMedalChanged(platform::Event& event) {
    if (*event.data<int>() != _medal->medal_id())
        return;
    _waiting.end(); // The card may have gone out of sight since.
    if (childCount() > 0)
        updateInfo();
}

} // namespace game::screens
