#include "game/screens/main/IndexStreakInfo.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/TriggersManager.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

using managers::TriggersManager;
using toolkit::Anchor;
using toolkit::SizeType;
using ui::BitmapTextFormats;

void IndexStreakInfo::createChildren() {
    PlainButton::createChildren();
    const auto box = add<toolkit::SimpleGroup>();
    box->setWidth(698);
    const auto background = box->add<toolkit::HScale3Bar>(ui::textureOf("index.streak.bg"), -1, 1);
    background->setWidthType(SizeType::FILL);
    background->place(Anchor::CENTER, {.left = -4, .right = -5, .top = -6, .bottom = -6});
    _textField = box->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_50_BLACK);
    _textField->place(Anchor::LEFT, {.left = 40});
    TriggersManager::getInstance().addEventListener(
        TriggersManager::TRIGGERS_CHANGED, {this, &IndexStreakInfo::updateStreak});
    updateStreak();
}

void IndexStreakInfo::updateStreak() {
    _textField->setTextProvider([] {
        const auto& dictionaries = dic();
        const int wins = TriggersManager::getInstance().getTriggerValue(
            dictionaries.getParameterInt("combat.win_streak_trigger_id"));
        const int most = dictionaries.getParameterInt("combat.win_streak_max");
        return dictionaries.getText("index.streak") + " " + std::to_string(std::min(wins, most));
    });
}

} // namespace game::screens
