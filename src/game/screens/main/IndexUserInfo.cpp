#include "game/screens/main/IndexUserInfo.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/RatingManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/GameImage.h"
#include "game/ui/buttons/PlainButton.h"
#include "game/ui/tooltips/ExperienceTooltip.h"
#include "game/ui/tooltips/RatingTooltip.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

using managers::RatingManager;
using managers::UserManager;
using toolkit::Anchor;
using ui::BitmapTextFormats;

namespace {

constexpr double WIDTH = 625;
constexpr double MAX_NICK_WIDTH = 400;
constexpr double LEAGUE_SIZE = 160;
constexpr double LEAGUE_ICON_SIZE = 130;
constexpr double PROGRESS_WIDTH = 250;

/// -1: the dictionary has no such level.
int getMinimumExperienceForLevel(int level) {
    const auto& dictionaries = dic();
    const int triggerId = dictionaries.getParameterInt("common.exp_trigger_id");
    if (const auto record = dictionaries.getUserLevel(level))
        for (const auto& restriction : record->restrictions())
            if (restriction.trigger_id() == triggerId)
                return restriction.lower_bound();
    return -1;
}

} // namespace

void IndexUserInfo::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::HScale3Bar>(ui::textureOf("user_info.bg"), -1, 1)->fillWidth().place(Anchor::LEFT);

    const auto row = add<toolkit::HorizontalGroup>(0, toolkit::VerticalAlign::CENTER);
    row->place(Anchor::LEFT);
    addLeague(*row);
    const auto column = row->add<toolkit::VerticalGroup>(8);
    column->setWidth(MAX_NICK_WIDTH);
    _nickTextField = column->add<ui::AutoFitTextField>(MAX_NICK_WIDTH, BitmapTextFormats::MEDIUM_38_WHITE_LEFT);
    addLevel(*column);
    addRating(*column);
}

void IndexUserInfo::addLeague(toolkit::Group& row) {
    const auto button = row.add<ui::PlainButton>();
    const auto box = button->add<toolkit::SimpleGroup>();
    box->setSize(LEAGUE_SIZE, LEAGUE_SIZE);
    _leagueIcon = box->add<ui::RecordImage>("", LEAGUE_ICON_SIZE);
    _leagueIcon->center();
    button->setTooltip<ui::RatingTooltip>();
    button->addEventListener(ui::PlainButton::TRIGGERED,
        {this, [] { navigation::ScreenManager::getInstance().openScreenByName(ScreenNames::RATING); }});
}

void IndexUserInfo::addLevel(toolkit::Group& column) {
    _levelContainer = column.add<toolkit::SimpleGroup>();
    _levelContainer->fillWidth();
    _levelTextField = _levelContainer->add<ui::AutoFitTextField>(
        MAX_NICK_WIDTH - PROGRESS_WIDTH - 12, BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _levelTextField->place(Anchor::LEFT);
    const auto bar = ui::textureOf("items.progressbar");
    _experienceProgressBar = _levelContainer->add<toolkit::HScaleProgressBar>(bar, bar);
    _experienceProgressBar->place(Anchor::RIGHT);
    _experienceProgressBar->setWidth(PROGRESS_WIDTH);
    _experienceProgressBar->setLineBarColor(0xCCF054);
    _experienceProgressBar->setBgBarColor(0x666666);
}

void IndexUserInfo::addRating(toolkit::Group& column) {
    const auto line = column.add<toolkit::SimpleGroup>();
    line->fillWidth();
    line->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT, "index.rating.label")->place(Anchor::LEFT);
    _ratingTextField = line->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _ratingTextField->place(Anchor::RIGHT);
    line->setTooltip<ui::RatingTooltip>();
}

void IndexUserInfo::initInstance() {
    SimpleGroup::initInstance();
    setWidth(WIDTH);
    auto& user = UserManager::getInstance();
    user.addEventListener(UserManager::USER_INFO_CHANGED, {this, &IndexUserInfo::updateNick});
    for (const auto type : {UserManager::SKILLS_CHANGED, UserManager::RESOURCES_CHANGED})
        user.addEventListener(type, {this, &IndexUserInfo::updateLevelAndExperience});
    auto& rating = RatingManager::getInstance();
    rating.addEventListener(RatingManager::USER_RATING_RANK_CHANGED, {this, &IndexUserInfo::updateLeague});
    rating.addEventListener(RatingManager::USER_RATING_VALUE_CHANGED, {this, &IndexUserInfo::updateRating});
    updateLeague();
    updateNick();
    updateLevelAndExperience();
}

void IndexUserInfo::updateLeague() {
    const auto league = RatingManager::getInstance().userRank();
    _leagueIcon->setLink(league ? league->icon() : "");
    updateRating();
}

void IndexUserInfo::updateNick() {
    _nickTextField->setText(UserManager::getInstance().nick());
}

void IndexUserInfo::updateLevelAndExperience() {
    const auto& user = UserManager::getInstance();
    const int level = user.userLevel();
    _levelTextField->setTextKey("index.level.label", std::to_string(level));
    const int next = getMinimumExperienceForLevel(level + 1);
    const int experience = user.resources().experience();
    const bool isHighest = next < 0;
    _experienceProgressBar->minimum = isHighest ? 0 : getMinimumExperienceForLevel(level);
    _experienceProgressBar->maximum = isHighest ? 1 : next;
    _experienceProgressBar->setDisplayedValue(isHighest ? 1 : experience);
    _levelContainer->setTooltip<ui::ExperienceTooltip>(
        ui::ExperienceTooltipData{.minValueForNextLevel = next, .isMaxLevel = isHighest, .currentValue = experience});
}

/// Out of what leads into the next league; above the highest one there is none.
void IndexUserInfo::updateRating() {
    const auto& rating = RatingManager::getInstance();
    const auto league = rating.getRankDataByRankId(rating.userRankId());
    std::string text = std::to_string(rating.userRating());
    if (league && league->upperBound != managers::RankData::NO_BOUND)
        text += "/" + std::to_string(league->upperBound + 1);
    _ratingTextField->setText(text);
}

} // namespace game::screens
