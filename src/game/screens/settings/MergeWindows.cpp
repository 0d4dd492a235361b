#include "game/screens/settings/MergeWindows.h"

#include "corelib/StringUtil.h"
#include "game/data/TimeUtils.h"
#include "game/managers/DictionariesManager.h"
#include "game/ui/resources/ResourcesView.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/textures/TexturesManager.h"

namespace game::screens {

using managers::DictionariesManager;
using toolkit::HorizontalAlign;
using toolkit::HorizontalGroup;
using toolkit::VerticalGroup;
using ui::BitmapTextFormats;
using ui::GameTextField;
using ui::ResourceRewardItem;

std::shared_ptr<VerticalGroup> addDarkPanel(toolkit::Group& parent, double width, double height) {
    const auto panel = parent.add<toolkit::SimpleGroup>();
    panel->setSize(width, height);
    const auto plate = panel->add<toolkit::ScaleImage>(
        toolkit::TexturesManager::getInstance().getTextureFromEmbeds("backgrounds/round_quad_bg.png"));
    plate->fill();
    plate->setColor(0x1A1036);
    plate->setAlpha(0.6);
    const auto column = panel->add<VerticalGroup>();
    column->center();
    column->setGap(20);
    column->setHAlign(HorizontalAlign::CENTER);
    return column;
}

void ShowMergeKeyWindow::createChildren() {
    FramedWindow::createChildren();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "merge_accounts.show_key.alert");
    addDarkPanel(*column, 560, 120)
        ->add<GameTextField>(ui::TextFormat{BitmapTextFormats::GOTHAM_MEDIUM_WHITE, 60, 0xFFFFFF, "center"})
        ->setText(_mergeKey);
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "merge_accounts.show_key.description");
    const auto& dictionaries = DictionariesManager::getInstance();
    const int seconds = dictionaries.getParameterInt("auth.accounts_merge_key_life_time") / 1000;
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)
        ->setText(corelib::StringUtil::replacer(dictionaries.getText("merge_accounts.show_key.duration"),
                                                {{"time", data::TimeUtils::intervalToString(unsigned(seconds))}}));
}

void SelectGameProgressesWindow::createChildren() {
    FramedWindow::createChildren();
    column->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE, "merge_accounts.window.title");
    column->add<GameTextField>(LINES, "merge_accounts.window.description")->setWidth(900);
    const auto row = column->add<HorizontalGroup>(30);
    for (const auto& progress : _progresses)
        addProgress(*row, progress);
}

void SelectGameProgressesWindow::addProgress(toolkit::Group& row, const Progress& progress) {
    const auto panel = addDarkPanel(row, 500, 350);
    panel->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)->setText(progress.nick);
    const auto level = panel->add<HorizontalGroup>(10);
    level->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE, "user.items.level");
    level->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE)->setText(std::to_string(progress.level));
    const auto balance = panel->add<HorizontalGroup>(30);
    for (const int resourceId : {1, 2})
        balance->add<ResourceRewardItem>(resourceId, std::to_string(progress.balance.amount(resourceId)),
                                         BitmapTextFormats::MEDIUM_30_WHITE, ResourceRewardItem::Icon::MEDIUM);
    const auto button = panel->add<ui::GameButton>("game_selector.button", true);
    button->addEventListener(ui::GameButton::TRIGGERED, {this, [this, selected = progress.selected] {
                                                             selected();
                                                             close();
                                                         }});
}

} // namespace game::screens
