#pragma once

#include "game/managers/NewsManager.h"
#include "game/screens/news/NewsPicture.h"
#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/buttons/SelectableItem.h"

namespace game::screens {

/// One of the news in their list: its small picture, or else its title beside an emblem.
class UserNewsBanner : public toolkit::SelectableItem {
public:
    using NewsPtr = managers::NewsManager::NewsPtr;

    const NewsPtr& userNews() const { return _news; }
    void setSelected(bool isSelected) override;
    /// There is something to read or to take.
    void updateIndicator();

protected:
    explicit UserNewsBanner(NewsPtr news) : _news(std::move(news)) {}
    void createChildren() override;
    void initInstance() override;

private:
    void addTitle(const std::string& words);

    NewsPtr _news;
    std::shared_ptr<display::DisplayObject> _selectIndicator;
    std::shared_ptr<ui::GameImage> _attentionIndicator;
};

} // namespace game::screens
