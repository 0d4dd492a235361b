#include "game/screens/news/UserNewsBannersList.h"

#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

#include <algorithm>

namespace game::screens {

using managers::NewsManager;

namespace {

constexpr double GAP = 15;
constexpr double MARGIN = 24;

} // namespace

void UserNewsBannersList::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill();
    const auto scrollable = add<toolkit::VerticalScrollableGroup>();
    scrollable->fillHeight();
    scrollable->margin().setTo(MARGIN);
    _column = platform::create<toolkit::VerticalGroup>(GAP);
    _column->setIgnoreInvisible(false);
    scrollable->addContentObject(_column);
}

void UserNewsBannersList::initInstance() {
    SimpleGroup::initInstance();
    auto& news = NewsManager::getInstance();
    news.addEventListener(NewsManager::EVENT_NEWS_FLAGS_CHANGED, {this, &UserNewsBannersList::handleFlagsChanged});
    news.addEventListener(NewsManager::EVENT_NEWS_DELETED, {this, &UserNewsBannersList::handleNewsDeleted});
    addEventListener(UserNewsBanner::SELECT, {this, &UserNewsBannersList::handleBannerSelected});
}

void UserNewsBannersList::showNews(const News& news, int newsId) {
    for (const auto& each : news)
        _banners.push_back(_column->add<UserNewsBanner>(each));
    auto* banner = findBanner(newsId);
    if (const auto first = NewsManager::getInstance().getFirstImportantUnreadNews(); first && !banner)
        banner = findBanner(int(first->userNews().news_id()));
    if (!_banners.empty())
        (banner ? banner : _banners.front().get())->setSelected(true);
}

void UserNewsBannersList::handleBannerSelected(platform::Event& event) {
    event.stopPropagation();
    const auto* target = dynamic_cast<UserNewsBanner*>(event.target());
    if (!target || !target->selected())
        return;
    const auto banner = std::ranges::find(_banners, target, [](const auto& each) { return each.get(); });
    if (banner == _banners.end())
        return;
    const auto former = _currentBanner.lock();
    _currentBanner = *banner;
    if (former && former != *banner)
        former->setSelected(false);
    _selected(target->userNews());
}

UserNewsBanner* UserNewsBannersList::findBanner(int newsId) const {
    const auto banner = std::ranges::find_if(
        _banners, [newsId](const auto& each) { return int(each->userNews()->userNews().news_id()) == newsId; });
    return banner == _banners.end() ? nullptr : banner->get();
}

void UserNewsBannersList::handleFlagsChanged(platform::Event& event) {
    if (auto* banner = findBanner(*event.data<int>()))
        banner->updateIndicator();
}

/// The server refused to say more about it.
void UserNewsBannersList::handleNewsDeleted(platform::Event& event) {
    auto* banner = findBanner(*event.data<int>());
    if (!banner)
        return;
    const bool wasCurrent = _currentBanner.lock().get() == banner;
    banner->removeFromParent(true);
    std::erase_if(_banners, [banner](const auto& each) { return each.get() == banner; });
    if (wasCurrent && !_banners.empty())
        _banners.front()->setSelected(true);
}

} // namespace game::screens
