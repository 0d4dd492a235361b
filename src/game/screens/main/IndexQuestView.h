#pragma once

#include "game/managers/DailyQuestsManager.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/PlainButton.h"
#include "game/ui/progress/GreenProgressBarWithText.h"

namespace game::screens {

/// A quest of today and how far it is done. Once it is complete, a tap takes its reward.
class IndexQuestView : public ui::PlainButton {
public:
    using DailyQuest = managers::DailyQuestsManager::DailyQuest;

    /// The bar of the quest that is shown already moves on.
    void setDailyQuest(const DailyQuest& quest);

protected:
    IndexQuestView() = default;
    void createChildren() override;
    void initInstance() override;
    void handleTriggered() override;

private:
    int _questId = 0;
    std::shared_ptr<ui::RecordImage> _icon;
    std::shared_ptr<ui::GameTextField> _description;
    std::shared_ptr<ui::GreenProgressBarWithText> _progressBar;
};

} // namespace game::screens
