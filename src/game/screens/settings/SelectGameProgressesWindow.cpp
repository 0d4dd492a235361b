#include "game/screens/settings/SelectGameProgressesWindow.h"

#include "game/screens/settings/DarkPanel.h"
#include "game/ui/buttons/GameButton.h"
#include "game/ui/resources/ResourcesView.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using toolkit::HorizontalGroup;
using ui::BitmapTextFormats;
using ui::GameTextField;
using ui::ResourceRewardItem;

void SelectGameProgressesWindow::createChildren() {
    FramedWindow::createChildren();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE, "game_selector.title");
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER, "game_selector.description")->setWidth(900);
    const auto row = column->add<HorizontalGroup>(30);
    for (const auto& progress : _progresses)
        addProgress(*row, progress);
}

void SelectGameProgressesWindow::addProgress(toolkit::Group& row, const Progress& progress) {
    auto& panel = row.add<DarkPanel>(500, 350)->column();
    panel.add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)->setText(progress.nick);
    const auto level = panel.add<HorizontalGroup>(10);
    level->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "user.items.level");
    level->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)->setText(std::to_string(progress.level));
    const auto balance = panel.add<HorizontalGroup>(30);
    for (const int resourceId : {1, 2})
        balance->add<ResourceRewardItem>(resourceId, std::to_string(progress.balance.amount(resourceId)),
            BitmapTextFormats::MEDIUM_30_WHITE, ResourceRewardItem::Icon::MEDIUM);
    const auto button = panel.add<ui::GameButton>("game_selector.button", true);
    button->addEventListener(ui::GameButton::TRIGGERED, whileAlive([this, selected = progress.selected] {
        selected();
        close();
    }));
}

} // namespace game::screens
