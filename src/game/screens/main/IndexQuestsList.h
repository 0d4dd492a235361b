#pragma once

#include "game/screens/main/IndexQuestView.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

class IndexQuestsTimer;

/// What there is to do today, or how long it is until there is something new.
class IndexQuestsList : public toolkit::SimpleGroup {
public:
    /// Asks what there is. The list is not ready before the first answer of a day; later what is known is shown until
    /// there is news: nobody waits to come home.
    void prepareToShow();
    void show();
    void hide();

protected:
    IndexQuestsList() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void handleQuestsUpdated();
    void updateIfShown();
    void updateQuests();

    bool _isShown = false;
    std::shared_ptr<toolkit::VerticalGroup> _questsContainer;
    std::vector<std::shared_ptr<IndexQuestView>> _questViews;
    std::shared_ptr<IndexQuestsTimer> _timerView;
};

} // namespace game::screens
