#include "game/screens/main/IndexUserInfo.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary_records.pb.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using managers::UserManager;
using toolkit::Anchor;
using ui::BitmapTextFormats;

namespace {

constexpr double WIDTH = 625;
constexpr double MAX_NICK_WIDTH = 400;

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

    const auto column = add<toolkit::VerticalGroup>(8);
    column->place(Anchor::LEFT, {.left = 40});
    column->setWidth(MAX_NICK_WIDTH);
    _nickTextField = column->add<ui::AutoFitTextField>(MAX_NICK_WIDTH, BitmapTextFormats::MEDIUM_38_WHITE_LEFT);

    const auto levelLine = column->add<toolkit::SimpleGroup>();
    levelLine->fillWidth();
    _levelTextField = levelLine->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _levelTextField->place(Anchor::LEFT);
    const auto bar = ui::textureOf("items.progressbar");
    _experienceProgressBar = levelLine->add<toolkit::HScaleProgressBar>(bar, bar);
    _experienceProgressBar->place(Anchor::RIGHT);
    _experienceProgressBar->setWidth(250);
    _experienceProgressBar->setLineBarColor(0xCCF054);
    _experienceProgressBar->setBgBarColor(0x666666);
}

void IndexUserInfo::initInstance() {
    SimpleGroup::initInstance();
    setWidth(WIDTH);
    auto& user = UserManager::getInstance();
    user.addEventListener(UserManager::USER_INFO_CHANGED, {this, &IndexUserInfo::updateNick});
    for (const auto type : {UserManager::SKILLS_CHANGED, UserManager::RESOURCES_CHANGED})
        user.addEventListener(type, {this, &IndexUserInfo::updateLevelAndExperience});
    updateNick();
    updateLevelAndExperience();
}

void IndexUserInfo::updateNick() {
    _nickTextField->setText(UserManager::getInstance().nick());
}

void IndexUserInfo::updateLevelAndExperience() {
    const auto& user = UserManager::getInstance();
    const int level = user.userLevel();
    _levelTextField->setTextProvider(
        [level] { return dic().getText("index.level.label") + " " + std::to_string(level); });
    const int next = getMinimumExperienceForLevel(level + 1);
    const bool isHighest = next < 0;
    _experienceProgressBar->minimum = isHighest ? 0 : getMinimumExperienceForLevel(level);
    _experienceProgressBar->maximum = isHighest ? 1 : next;
    _experienceProgressBar->setDisplayedValue(isHighest ? 1 : user.resources().experience());
}

} // namespace game::screens
