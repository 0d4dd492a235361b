#include "game/screens/news/NewsScreen.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/screens/news/UserNewsBannersList.h"
#include "game/screens/news/UserNewsView.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

using toolkit::Anchor;
using ui::HeaderCounterTypes;

namespace {

constexpr double HEADER_HEIGHT = 118;
constexpr double MARGIN = 20;
constexpr double GAP = 16;

} // namespace

NewsScreen::NewsScreen() {
    setBackground("world.bg.blur");
    setShaded();
    header.titleKey = "screen.news.title";
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
}

void NewsScreen::createChildren() {
    BaseScreen::createChildren();
    addNews();
}

void NewsScreen::initInstance() {
    BaseScreen::initInstance();
    dic().addEventListener(dictionary::DictionariesManager::PROCESSED, whileAlive([this] { // In another language.
        removeAllChildren(true);
        addNews();
    }));
}

void NewsScreen::addNews() {
    const auto news = managers::NewsManager::getInstance().filterAndGetActualNews();
    if (news.empty()) {
        addNoNews();
        return;
    }
    const auto row = add<toolkit::HorizontalGroup>(GAP);
    row->fillHeight().place(Anchor::TOP);
    row->margin().setTo(0, 0, HEADER_HEIGHT, MARGIN);
    const auto list = row->add<UserNewsBannersList>(
        platform::Callback<void(const UserNewsView::NewsPtr&)>{this, [this](const UserNewsView::NewsPtr& chosen) {
                                                                   _newsId = int(chosen->userNews().news_id());
                                                                   _newsView->setUserNews(chosen);
                                                               }});
    list->fillHeight();
    _newsView = row->add<UserNewsView>();
    _newsView->fillHeight();
    list->showNews(news, _newsId);
}

void NewsScreen::addNoNews() {
    const auto panel = add<toolkit::SimpleGroup>();
    panel->center();
    panel->add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill();
    panel->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_50_WHITE, "events.no_events")->margin().setTo(60);
}

} // namespace game::screens
