#include "game/screens/combat/TutorialCompletedWindow.h"

#include "game/core/Core.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/GameImage.h"
#include "game/ui/buttons/BlueGemButton.h"
#include "game/ui/buttons/CloseButton.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/stage/StageSizeProcessor.h"

namespace game::screens {

using toolkit::Anchor;
using toolkit::HorizontalAlign;
using ui::BlueGemButton;
using ui::GameTextField;

namespace {

constexpr double TEXT_WIDTH = 760;

} // namespace

TutorialCompletedWindow::TutorialCompletedWindow() {
    showBg = true;
}

void TutorialCompletedWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    mainGroup->setSize(toolkit::StageSizeProcessor::width(), toolkit::StageSizeProcessor::height());
    const auto row = mainGroup->add<toolkit::HorizontalGroup>(40, toolkit::VerticalAlign::CENTER);
    row->center();
    row->add<ui::GameImage>("events.new_level.npc");

    const auto column = row->add<toolkit::VerticalGroup>(40, HorizontalAlign::CENTER);
    column->add<ui::AutoFitTextField>(
        TEXT_WIDTH, ui::BitmapTextFormats::MEDIUM_50_GRADIENT, "tutorial_completed.title");
    column->add<GameTextField>(ui::BitmapTextFormats::MEDIUM_40_WHITE.centred(), "tutorial_completed.description")
        ->setWidth(TEXT_WIDTH);
    const auto buttons = column->add<toolkit::HorizontalGroup>(40);
    const auto home = buttons->add<BlueGemButton>();
    home->setTextKey("tutorial_completed.button_arena");
    home->addEventListener(BlueGemButton::TRIGGERED, {this, &TutorialCompletedWindow::goHome});
    const auto later = buttons->add<BlueGemButton>();
    later->setTextKey("tutorial_completed.button_close");
    later->addEventListener(BlueGemButton::TRIGGERED, {this, &TutorialCompletedWindow::close});

    const auto closeButton = mainGroup->add<ui::GemCloseButton>();
    closeButton->place(Anchor::TOP_RIGHT, {.right = 40, .top = 40});
    closeButton->addEventListener(ui::CloseButton::TRIGGERED, {this, &TutorialCompletedWindow::close});
}

void TutorialCompletedWindow::initInstance() {
    LayoutPopupContainer::initInstance();
    core::Core::userState().setInIntro(true);
}

void TutorialCompletedWindow::handleClose() {
    LayoutPopupContainer::handleClose();
    core::Core::userState().setInIntro(false);
}

void TutorialCompletedWindow::goHome() {
    navigation::ScreenManager::getInstance().closeScreenByName(navigation::ScreenNames::PVE_MAP);
    close();
}

} // namespace game::screens
