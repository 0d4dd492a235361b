#include "game/screens/chests/ChestItemInfo.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using toolkit::VerticalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double TEXT_WIDTH = 740;
constexpr double PADDING_ACROSS = 43;
constexpr double PADDING_DOWN = 75;
constexpr double GAP = 35;
constexpr double ICON_GAP = 12;

} // namespace

void ChestItemInfo::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill();
    const auto column = add<toolkit::VerticalGroup>(GAP);
    column->margin().setTo(PADDING_ACROSS, PADDING_ACROSS, PADDING_DOWN, PADDING_DOWN);
    column->place(toolkit::Anchor::LEFT, {PADDING_ACROSS, PADDING_ACROSS, PADDING_DOWN, PADDING_DOWN});
    _title = column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_54_WHITE);
    _title->setWidth(TEXT_WIDTH);
    _qualityRow = column->add<toolkit::HorizontalGroup>(ICON_GAP, VerticalAlign::CENTER);
    _qualityIcon = _qualityRow->add<ui::RecordImage>();
    _qualityName = _qualityRow->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);
    _description = column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);
    _description->setWidth(TEXT_WIDTH);
}

void ChestItemInfo::initInstance() {
    SimpleGroup::initInstance();
    setWidth(WIDTH);
}

void ChestItemInfo::showReward(const ui::RewardEntry& reward) {
    _title->setText(reward.title() + (reward.amount() != 0 ? " x" + std::to_string(reward.amount()) : ""));

    const auto quality = dic().getItemQuality(reward.qualityId());
    _qualityRow->setVisible(quality != nullptr);
    if (quality) {
        _qualityIcon->setLink(quality->card_icon());
        _qualityName->setText(quality->title());
        auto format = BitmapTextFormats::MEDIUM_36_WHITE;
        format.color = quality->color();
        _qualityName->setTextFormat(format);
    }
    _description->setText(reward.description());
    _description->setVisible(!reward.description().empty());
}

} // namespace game::screens
