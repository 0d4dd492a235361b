#include "game/screens/shop/SlotsCombinationsList.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/screens/shop/SlotsReward.h"
#include "game/ui/GameImage.h"
#include "game/ui/RecordImage.h"
#include "game/ui/background/Plate.h"
#include "game/ui/text/GameTextField.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

#include <algorithm>

namespace game::screens {

using toolkit::HorizontalGroup;
using toolkit::VerticalAlign;
using toolkit::VerticalGroup;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr double WIDTH = 640;
constexpr double ROW_WIDTH = 600, ROW_HEIGHT = 105;
constexpr double PADDING = 16;
constexpr double ROWS_GAP = 15;
constexpr double CONTENT_GAP = 12;
constexpr double ICONS_GAP = 4;
constexpr double JACKPOT_ICON_SIZE = 84;
constexpr int CLOVER = 5; // Three of them win the jackpot.

std::shared_ptr<HorizontalGroup> addRow(VerticalGroup& column) {
    const auto row = column.add<toolkit::SimpleGroup>();
    row->setSize(ROW_WIDTH, ROW_HEIGHT);
    row->add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill();
    const auto content = row->add<HorizontalGroup>(CONTENT_GAP, VerticalAlign::CENTER);
    content->center();
    return content;
}

} // namespace

void SlotsCombinationsList::createChildren() {
    SimpleGroup::createChildren();
    ui::addPlate(*this);
    const auto list = add<toolkit::VerticalScrollableGroup>();
    list->fill().place(toolkit::Anchor::CENTER, {PADDING, PADDING, PADDING, PADDING});
    list->setHAlign(toolkit::HorizontalAlign::CENTER);
    const auto column = platform::create<VerticalGroup>(ROWS_GAP);
    list->addContentObject(column);
    addJackpot(*column);
    addCombinations(*column);
}

void SlotsCombinationsList::initInstance() {
    SimpleGroup::initInstance();
    setWidth(WIDTH);
    fillHeight();
}

void SlotsCombinationsList::addJackpot(VerticalGroup& column) {
    const auto row = addRow(column);
    const auto icons = row->add<HorizontalGroup>(ICONS_GAP);
    if (const auto clover = dic().getSlotMachineItem(CLOVER))
        for (int i = 0; i < 3; ++i)
            icons->add<ui::RecordImage>(clover->big_icon(), JACKPOT_ICON_SIZE);
    row->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE, "shop.slots.jackpot_reward");
}

void SlotsCombinationsList::addCombinations(VerticalGroup& column) {
    auto hints = dic().slotMachineCombinationsHint();
    std::ranges::stable_sort(hints, {}, [](const auto& hint) { return hint->sort_order(); });
    for (const auto& hint : hints) {
        const auto row = addRow(column);
        const auto icons = row->add<HorizontalGroup>(ICONS_GAP);
        for (const int itemId : {hint->slot1_item_id(), hint->slot2_item_id(), hint->slot3_item_id()})
            if (const auto item = dic().getSlotMachineItem(itemId))
                icons->add<ui::RecordImage>(item->small_icon());
        row->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE)->setText("=");
        const auto value = hint->rewards().empty() ? nullptr : createSlotsReward(hint->rewards(0), SlotsNumbers::SHORT);
        if (value)
            row->addChild(value);
    }
}

} // namespace game::screens
