#include "game/screens/chests/ChestInfoScreen.h"

#include "game/screens/chests/ChestStage.h"
#include "game/ui/buttons/BigGreenButton.h"
#include "game/ui/header/Header.h"
#include "game/ui/rewards/ChestInfo.h"
#include "game/ui/text/BottomTextPanel.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using toolkit::VerticalAlign;
using toolkit::VerticalGroup;
using ui::HeaderCounterTypes;

namespace {

constexpr double GAP = 20;

} // namespace

ChestInfoScreen::ChestInfoScreen() {
    setBackground("world.bg.blur");
    header.counterTypes = {std::string(HeaderCounterTypes::COINS), std::string(HeaderCounterTypes::DIAMONDS)};
    header.titleKey = "screen.chest_info.title";
}

void ChestInfoScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    removeAllChildren(true);
    if (const auto* chest = dynamic_cast<const Params*>(params.get()))
        showChest(chest->itemData);
}

void ChestInfoScreen::showChest(const std::shared_ptr<data::ItemData>& chest) {
    const auto column = add<VerticalGroup>();
    column->fill();

    const auto upper = column->add<HorizontalGroup>(0, VerticalAlign::CENTER);
    upper->fill();
    upper->margin().setTop(ui::Header::HEIGHT);
    const auto stage = upper->add<SimpleGroup>();
    stage->fill();
    stage->add<ChestStage>(chest)->center();
    upper->add<ui::ChestInfo>(chest)->margin().setRight(GAP);

    const auto lower = column->add<HorizontalGroup>(GAP, VerticalAlign::CENTER);
    lower->fillWidth();
    lower->margin().setTo(GAP, GAP, 0, GAP);
    lower->add<ui::BottomTextPanel>("screen.open_chest.description");
    const auto back = lower->add<ui::BigGreenButton>();
    back->addContentObject(
        platform::create<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_60_DARK_GREEN, "button.back"));
    back->addEventListener(ui::BigGreenButton::TRIGGERED, {this, &ChestInfoScreen::close});
}

} // namespace game::screens
