#pragma once

#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/data/UserNewsData.h"
#include "game/navigation/Turn.h"

#include <memory>
#include <vector>

namespace game::managers {

/// What is new in the game: read, rewards taken, acted upon. Important news opens by itself, once it is its turn on the
/// main screen.
class NewsManager : public GameManager {
public:
    static constexpr std::string_view EVENT_NEWS_FLAGS_CHANGED = "news_flag_changed"; ///< With the id, an int.
    static constexpr std::string_view EVENT_NEWS_DELETED = "news_deleted";            ///< With the id, an int.

    using NewsPtr = std::shared_ptr<data::UserNewsData>;
    using News = std::vector<NewsPtr>;

    static NewsManager& getInstance();

    /// The important ones first. What has run out is forgotten.
    News filterAndGetActualNews();
    /// Null when there is none.
    NewsPtr getFirstImportantUnreadNews() const;

    void readNews(const NewsPtr& news);
    void getNewsRewards(const NewsPtr& news);
    /// Where the button of the news leads.
    void handleNewsAction(const NewsPtr& news);
    void refresh() override { beginOnceIdle(); }

protected:
    NewsManager() = default;
    void handleInit() override;
    void handleDeinit() override;

private:
    void beginOnceIdle();
    void handleScreenChanged();
    void requestNews();
    void handleNews(const proto::events::getUserNews::Response& answer);
    void handleNewNews(const proto::events::NewNewsEvent& event);
    void sortAndAnnounce();
    void announceImportantNews();
    void showFirstImportantNews(const navigation::Turn& turn);
    void deleteNews(int newsId);
    void setAsRead(const NewsPtr& news, bool isRead);
    void setAsRewardsTaken(const NewsPtr& news, bool areTaken);

    News _news;
    int _flagChanges = 0; ///< Of what the player has read and taken.
};

} // namespace game::managers
