#include "game/screens/main/IndexQuestView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/TriggersManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

#include <algorithm>

namespace game::screens {

using managers::DailyQuestsManager;
using toolkit::SimpleGroup;
using toolkit::VerticalAlign;

namespace {

constexpr double WIDTH = 698, HEIGHT = 158;
constexpr double SLOT_SIZE = 150;
constexpr double ICON_SIZE = 120;
constexpr double TEXT_WIDTH = 520, TEXT_HEIGHT = 72;
constexpr double GAP = 12;
constexpr double PROGRESS_DURATION = 0.5, PROGRESS_DELAY = 0.5;

} // namespace

void IndexQuestView::createChildren() {
    PlainButton::createChildren();
    const auto row = add<toolkit::HorizontalGroup>(GAP, VerticalAlign::CENTER);
    row->center();
    const auto slot = row->add<SimpleGroup>();
    slot->setSize(SLOT_SIZE, SLOT_SIZE);
    slot->add<ui::GameImage>("item.slot_bg")->center();
    _icon = slot->add<ui::RecordImage>("", ICON_SIZE);
    _icon->center();

    const auto column = row->add<toolkit::VerticalGroup>();
    const auto words = column->add<SimpleGroup>();
    words->setSize(TEXT_WIDTH, TEXT_HEIGHT);
    _description = words->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _description->setWidth(TEXT_WIDTH);
    _progressBar = column->add<ui::GreenProgressBarWithText>("daily_quests.progressbar");
    _progressBar->setMaximumTextKey("daily.quest.get.reward.button");
}

void IndexQuestView::initInstance() {
    PlainButton::initInstance();
    setSize(WIDTH, HEIGHT);
}

void IndexQuestView::setDailyQuest(const DailyQuest& quest) {
    const bool isNew = std::exchange(_questId, quest.quest_id()) != quest.quest_id();
    setTouchable(quest.is_completed());
    const auto record = dic().getDailyQuest(_questId);
    if (!record)
        return;
    _description->setText(record->description());
    _icon->setLink(record->image());
    _progressBar->setVisible(!record->quest_conditions().empty());
    if (record->quest_conditions().empty())
        return;
    const auto& aim = record->quest_conditions(0);
    const int target = std::max(1, int(aim.lower_bound()));
    const int value =
        quest.is_completed() ? target : managers::TriggersManager::getInstance().getTriggerValue(aim.trigger_id());
    if (isNew)
        _progressBar->showValue(value, target);
    else
        _progressBar->animateTo(value, PROGRESS_DURATION, PROGRESS_DELAY);
}

void IndexQuestView::handleTriggered() {
    PlainButton::handleTriggered();
    DailyQuestsManager::getInstance().requestFinishDailyQuest(_questId);
}

} // namespace game::screens
