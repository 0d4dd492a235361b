#pragma once

#include "game/screens/news/UserNewsBanner.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// All news, one of which is being read.
class UserNewsBannersList : public toolkit::SimpleGroup {
public:
    using NewsPtr = UserNewsBanner::NewsPtr;
    using News = managers::NewsManager::News;

    /// Begins with this one, if it is there; else with what is important and has not been read.
    void showNews(const News& news, int newsId);

protected:
    explicit UserNewsBannersList(platform::Callback<void(const NewsPtr&)> selected) : _selected(std::move(selected)) {}
    void createChildren() override;
    void initInstance() override;

private:
    void handleBannerSelected(platform::Event& event);
    void handleFlagsChanged(platform::Event& event);
    void handleNewsDeleted(platform::Event& event);
    UserNewsBanner* findBanner(int newsId) const;

    platform::Callback<void(const NewsPtr&)> _selected;
    std::shared_ptr<toolkit::VerticalGroup> _column;
    std::vector<std::shared_ptr<UserNewsBanner>> _banners;
    std::weak_ptr<UserNewsBanner> _currentBanner;
};

} // namespace game::screens
