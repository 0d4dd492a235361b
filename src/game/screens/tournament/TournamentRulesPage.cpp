#include "game/screens/tournament/TournamentRulesPage.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/TournamentManager.h"
#include "game/screens/tournament/TournamentInfoView.h"
#include "game/screens/tournament/TournamentPanel.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary_records.pb.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using managers::TournamentManager;

namespace {

constexpr double GAP = 50;
constexpr double TEXT_WIDTH = 680;
constexpr double EMBLEM_SIZE = 260;

} // namespace

void TournamentRulesPage::createChildren() {
    HorizontalGroup::createChildren();
    const auto panel = add<TournamentPanel>();
    panel->add<ui::GameImage>("rewards.halo")->fill();
    const auto column = panel->add<toolkit::VerticalGroup>(GAP, toolkit::HorizontalAlign::CENTER);
    column->center();
    column->add<ui::GameImage>("index.tournament.button")->setSize(EMBLEM_SIZE, EMBLEM_SIZE);
    _description = column->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_46_WHITE.centred());
    _description->setWidth(TEXT_WIDTH);
    add<TournamentInfoView>();
}

void TournamentRulesPage::initInstance() {
    HorizontalGroup::initInstance();
    dic().addEventListener(dictionary::DictionariesManager::PROCESSED, {this, &TournamentRulesPage::update});
    fillHeight();
    TournamentManager::getInstance().addEventListener(
        TournamentManager::INFO_CHANGED, {this, &TournamentRulesPage::update});
    update();
}

void TournamentRulesPage::update() {
    const auto record = TournamentManager::getInstance().getActiveOrPreviousTournament();
    _description->setText(record ? record->description() : "");
}

} // namespace game::screens
