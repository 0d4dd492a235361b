#include "game/screens/main/IndexQuestsList.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/TriggersManager.h"
#include "game/screens/main/IndexQuestsTimer.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

using managers::DailyQuestsManager;
using managers::TriggersManager;

namespace {

constexpr double RIM_ACROSS = 16, RIM_DOWN = 20;
constexpr double SEPARATOR_MARGIN = 36;
constexpr double BACKGROUND_ALPHA = 0.85; // So large a plate would hide the islands.

} // namespace

void IndexQuestsList::createChildren() {
    SimpleGroup::createChildren();
    const auto background = add<toolkit::ScaleImage>(ui::textureOf("daily_quests.bg"));
    background->fill();
    background->setAlpha(BACKGROUND_ALPHA);
    background->margin().setTo(-RIM_ACROSS, -RIM_ACROSS, -RIM_DOWN, -RIM_DOWN);
    _questsContainer = add<toolkit::VerticalGroup>(0, toolkit::HorizontalAlign::CENTER);
}

void IndexQuestsList::initInstance() {
    SimpleGroup::initInstance();
    setVisible(false);
    DailyQuestsManager::getInstance().addEventListener(
        DailyQuestsManager::QUESTS_UPDATED, {this, &IndexQuestsList::handleQuestsUpdated});
    TriggersManager::getInstance().addEventListener(
        TriggersManager::TRIGGERS_CHANGED, {this, &IndexQuestsList::updateIfShown});
    dic().addEventListener(dictionary::DictionariesManager::PROCESSED, {this, &IndexQuestsList::updateIfShown});
}

void IndexQuestsList::prepareToShow() {
    auto& quests = DailyQuestsManager::getInstance();
    if (!quests.areQuestsKnown())
        setContentReady(false);
    quests.updateQuests();
}

void IndexQuestsList::show() {
    _isShown = true;
    updateQuests();
}

void IndexQuestsList::hide() {
    _isShown = false;
    if (_timerView)
        _timerView->stopCountdown();
}

void IndexQuestsList::handleQuestsUpdated() {
    setContentReady(true);
    updateIfShown();
}

void IndexQuestsList::updateIfShown() {
    if (_isShown)
        updateQuests();
}

/// Rows stay where they are and get other quests, so that a bar can be seen moving on.
void IndexQuestsList::updateQuests() {
    auto quests = DailyQuestsManager::getInstance().dailyQuests();
    std::erase_if(quests, [](const auto& quest) { return !dic().getDailyQuest(quest.quest_id()); });
    setVisible(true);
    if (_timerView && !quests.empty())
        std::exchange(_timerView, nullptr)->removeFromParent(true);
    while (_questViews.size() > quests.size()) {
        _questViews.back()->removeFromParent(true);
        _questViews.pop_back();
        if (!_questViews.empty()) // The line between the two.
            _questsContainer->children().back()->removeFromParent(true);
    }
    while (_questViews.size() < quests.size()) {
        if (!_questViews.empty()) {
            const auto separator =
                _questsContainer->add<toolkit::HScale3Bar>(ui::textureOf("daily_quests.separator"), -1, 1);
            separator->fillWidth();
            separator->margin().setTo(SEPARATOR_MARGIN, SEPARATOR_MARGIN, 0, 0);
        }
        _questViews.push_back(_questsContainer->add<IndexQuestView>());
    }
    for (size_t i = 0; i < quests.size(); ++i)
        _questViews[i]->setDailyQuest(quests[i]);
    if (!quests.empty())
        return;
    if (!_timerView)
        _timerView = _questsContainer->add<IndexQuestsTimer>();
    _timerView->startCountdown();
}

} // namespace game::screens
