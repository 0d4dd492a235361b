#include "game/screens/tournament/TournamentRulesPage.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/TournamentManager.h"
#include "game/screens/tournament/TournamentInfoView.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary_records.pb.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

using managers::TournamentManager;

namespace {

constexpr double WIDTH = 800, HEIGHT = 780;
constexpr double TEXT_WIDTH = 680;

} // namespace

void TournamentRulesPage::createChildren() {
    HorizontalGroup::createChildren();
    const auto panel = add<toolkit::SimpleGroup>();
    panel->setSize(WIDTH, HEIGHT);
    panel->add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"))->fill();
    auto format = ui::BitmapTextFormats::MEDIUM_36_WHITE;
    format.align = "center";
    _description = panel->add<ui::GameTextField>(format);
    _description->setWidth(TEXT_WIDTH);
    _description->center();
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
