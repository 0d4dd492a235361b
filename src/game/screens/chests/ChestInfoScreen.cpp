#include "game/screens/chests/ChestInfoScreen.h"

#include "game/screens/chests/ChestFrame.h"
#include "game/screens/chests/ChestStage.h"
#include "game/ui/buttons/BigGreenButton.h"
#include "game/ui/rewards/ChestInfo.h"
#include "game/ui/text/BottomTextPanel.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using ui::HeaderCounterTypes;

ChestInfoScreen::ChestInfoScreen() {
    setBackground("world.bg.blur");
    setShaded();
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    header.titleKey = "screen.chest_info.title";
}

void ChestInfoScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    removeAllChildren(true);
    if (const auto* chest = dynamic_cast<const Params*>(params.get()))
        showChest(chest->itemData);
}

void ChestInfoScreen::showChest(const std::shared_ptr<data::ItemData>& chest) {
    const auto frame = add<ChestFrame>();
    frame->body()->add<ChestStage>(chest)->center();
    frame->side()->add<ui::ChestInfo>(chest);

    const auto foot = frame->addFoot<toolkit::HorizontalGroup>(ChestFrame::GAP, toolkit::VerticalAlign::CENTER);
    foot->add<ui::BottomTextPanel>("screen.open_chest.description");
    const auto back = foot->add<ui::BigGreenButton>();
    back->addContentObject(
        platform::create<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_60_DARK_GREEN, "button.back"));
    back->addEventListener(ui::BigGreenButton::TRIGGERED, {this, &ChestInfoScreen::close});
}

} // namespace game::screens
