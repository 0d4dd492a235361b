#include "game/screens/chests/ChestOpeningBottomPanel.h"

#include "game/screens/Margins.h"
#include "game/ui/RecordImage.h"
#include "game/ui/background/Plate.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double HEIGHT = 190;
constexpr double GAP = 20;
constexpr double ROW_GAP = 30;
constexpr double ROW_MARGIN = 27;
constexpr double CHEST_SIZE = 180;

constexpr double APPEAR_SECONDS = 0.3;
constexpr double APPEAR_WAY = 40;

} // namespace

void ChestOpeningBottomPanel::createChildren() {
    SimpleGroup::createChildren();
    _row = add<HorizontalGroup>(GAP, VerticalAlign::CENTER);
    _row->fillWidth();
    _row->setHeight(HEIGHT);
    const auto panel = _row->add<SimpleGroup>();
    panel->fill();
    ui::addBar(*panel);

    const auto row = panel->add<HorizontalGroup>(ROW_GAP, VerticalAlign::CENTER);
    row->place(toolkit::Anchor::LEFT, {.left = ROW_MARGIN, .right = ROW_MARGIN});
    const auto box = row->add<SimpleGroup>();
    box->setSize(CHEST_SIZE, CHEST_SIZE);
    const auto& artikul = _chest->artikulDic();
    box->add<ui::RecordImage>(artikul->container().open_container_pic(), CHEST_SIZE)->center();
    const auto texts = row->add<toolkit::VerticalGroup>();
    texts->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_54_WHITE)->setText(artikul->title());
    _rewardsLeft = texts->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);

    _nextButton = _row->add<ui::GreenPriceButton>();
}

void ChestOpeningBottomPanel::initInstance() {
    SimpleGroup::initInstance();
    setHeight(HEIGHT);
}

void ChestOpeningBottomPanel::appear() {
    _row->setAlpha(0);
    moveMargin(*_row, &toolkit::Borders::setTop, APPEAR_WAY, 0, APPEAR_SECONDS, display::TransitionFunctions::easeOut)
        .fadeTo(1);
}

void ChestOpeningBottomPanel::setRewardsLeft(int count) {
    _rewardsLeft->setTextKey("items.rewards_left", std::to_string(count));
    _nextButton->setTextKey(count > 0 ? "items.next_item" : "items.close");
}

} // namespace game::screens
