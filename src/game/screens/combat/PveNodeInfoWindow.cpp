#include "game/screens/combat/PveNodeInfoWindow.h"

#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/PveManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/GameImage.h"
#include "game/ui/buttons/BlueGemButton.h"
#include "game/ui/buttons/CloseButton.h"
#include "game/ui/rewards/RewardItemViewsProvider.h"
#include "game/ui/rewards/RewardSlot.h"
#include "platform/formats/NumberText.h"
#include "proto/Amounts.h"
#include "proto/dictionary/campaign.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

#include <sstream>

namespace game::screens {

using combat::PveManager;
using navigation::ScreenNames;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr double WIDTH = 800;
constexpr double PADDING = 60;
constexpr double DESCRIPTION_HEIGHT = 250;
constexpr double LINE_WIDTH = 560;

void addLine(toolkit::Group& lines, const std::string& text) {
    const auto line = lines.add<toolkit::SimpleGroup>();
    line->add<toolkit::ScaleImage>(ui::textureOf("pve_window.item_bg"))->fill();
    const auto row = line->add<toolkit::HorizontalGroup>(16, VerticalAlign::CENTER);
    row->place(Anchor::LEFT, {.left = 16, .right = 16, .top = 10, .bottom = 10});
    row->add<ui::GameImage>("pve_window.item_star");
    const auto field = row->add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE);
    field->setWidth(LINE_WIDTH);
    field->setText(text);
}

} // namespace

void PveNodeInfoWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    mainGroup->setWidth(WIDTH);
    dic().addEventListener(dictionary::DictionariesManager::PROCESSED, {this, &PveNodeInfoWindow::build});
    build();
}

void PveNodeInfoWindow::build() {
    // The map may have been opened in another language.
    if (const auto current = dic().getPveCombat(_pveCombat->combat_id()))
        _pveCombat = current;
    mainGroup->removeAllChildren(true);
    mainGroup->add<toolkit::ScaleImage>(ui::textureOf("pve_window.bg"))->fill();

    const auto column = mainGroup->add<toolkit::VerticalGroup>(26, HorizontalAlign::CENTER);
    column->place(Anchor::TOP, {.top = PADDING, .bottom = PADDING});
    column->add<ui::AutoFitTextField>(WIDTH - 4 * PADDING, BitmapTextFormats::MEDIUM_50_GRADIENT)
        ->setText(_pveCombat->name());
    addDescription(*column);
    addRewards(*column);
    const auto fight = column->add<ui::BlueGemButton>();
    fight->setTextKey("pve.start_combat");
    fight->addEventListener(ui::BlueGemButton::TRIGGERED, {this, &PveNodeInfoWindow::startCombat});

    const auto closeButton = mainGroup->add<ui::GemCloseButton>();
    closeButton->place(Anchor::TOP_RIGHT, {.right = 24, .top = 24});
    closeButton->addEventListener(ui::CloseButton::TRIGGERED, {this, &PveNodeInfoWindow::close});
}

void PveNodeInfoWindow::addDescription(toolkit::Group& column) {
    const auto area = column.add<toolkit::SimpleGroup>();
    area->setHeight(DESCRIPTION_HEIGHT);
    const auto lines = area->add<toolkit::VerticalGroup>(10, HorizontalAlign::CENTER);
    lines->center();
    std::istringstream description(_pveCombat->description());
    std::string text;
    do {
        std::getline(description, text);
        addLine(*lines, text);
    } while (!description.eof());
}

void PveNodeInfoWindow::addRewards(toolkit::Group& column) {
    auto rewards = _pveCombat->rewards();
    const std::string experience = dic().getParameterString("combat.pve.repeated_win_experience");
    if (!experience.empty() && PveManager::getInstance().isCombatCompleted(_pveCombat->combat_id())) {
        rewards.Clear(); // Another win brings experience alone.
        rewards.Add()->set_reward_id(proto::common::reward::Id::RESOURCES);
        proto::Amounts::add(
            *rewards[0].mutable_params(), proto::common::Resources::EXPERIENCE, platform::parseInt(experience));
    }
    ui::RewardItemViewsProvider views(rewards);
    if (views.length() == 0)
        return;
    column.add<GameTextField>(BitmapTextFormats::MEDIUM_30_GRADIENT, "pve.rewards");
    const auto row = column.add<toolkit::HorizontalGroup>(12);
    while (views.length() > 0)
        row->add<ui::RewardSlot>(views.createNextView());
}

void PveNodeInfoWindow::startCombat() {
    const int combatId = _pveCombat->combat_id();
    close();
    if (!PveManager::combatHasDialogue(combatId) ||
        !navigation::ScreenManager::getInstance().openScreenByName(
            ScreenNames::PVE_DIALOGUE, std::make_shared<combat::PveDialogueScreenParams>(combatId)))
        PveManager::getInstance().startPveCombat(combatId);
}

} // namespace game::screens
