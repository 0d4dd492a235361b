#pragma once

#include "game/managers/NewsManager.h"
#include "game/screens/news/NewsPicture.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

namespace game::screens {

/// One of the news in full, with what it gives or where it leads. Who sees it has read it.
class UserNewsView : public toolkit::SimpleGroup {
public:
    using NewsPtr = managers::NewsManager::NewsPtr;

    void setUserNews(const NewsPtr& news);

protected:
    UserNewsView() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void addWords(toolkit::VerticalGroup& column);
    void updateTime();
    void updateButtons();
    void handleFlagsChanged(platform::Event& event);

    NewsPtr _news;
    std::shared_ptr<toolkit::VerticalScrollableGroup> _scrollable;
    std::shared_ptr<ui::GameTextField> _title;
    std::shared_ptr<toolkit::SimpleGroup> _frame;
    std::shared_ptr<NewsPicture> _picture;
    std::shared_ptr<ui::GameTextField> _text;
    std::shared_ptr<ui::GameTextField> _time;
    std::shared_ptr<toolkit::HorizontalGroup> _rewardsGroup;
    std::shared_ptr<toolkit::HorizontalGroup> _rewardsContainer;
    std::shared_ptr<ui::GreenPriceButton> _actionButton;
};

} // namespace game::screens
