#include "game/screens/news/UserNewsView.h"

#include "corelib/StringUtil.h"
#include "game/data/TimeUtils.h"
#include "game/ui/GameImage.h"
#include "game/ui/rewards/RewardItemViewsProvider.h"
#include "game/ui/rewards/RewardSlot.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using managers::NewsManager;
using toolkit::HorizontalAlign;
using toolkit::TimeController;
using toolkit::VerticalAlign;
using ui::BitmapTextFormats;
using ui::GameTextField;

namespace {

constexpr double MARGIN = 24;
constexpr double WIDTH = 960;
constexpr double TEXT_WIDTH = 900;
constexpr double GAP = 20;
constexpr double RIM = 10;

void show(GameTextField& field, const std::string& text) {
    field.setText(text);
    field.setVisible(!text.empty());
}

} // namespace

void UserNewsView::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill();
    add<ui::GameImage>("rewards.halo")->fill();
    const auto column = add<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->fillHeight();
    column->margin().setTo(MARGIN);

    _scrollable = column->add<toolkit::VerticalScrollableGroup>();
    _scrollable->fillHeight();
    const auto words = platform::create<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    words->setWidth(WIDTH);
    _scrollable->addContentObject(words);
    addWords(*words);

    _rewardsGroup = column->add<toolkit::HorizontalGroup>(GAP, VerticalAlign::CENTER);
    _rewardsContainer = _rewardsGroup->add<toolkit::HorizontalGroup>(GAP);
    const auto take = _rewardsGroup->add<ui::GreenPriceButton>();
    take->setTextKey("news.get_reward.button");
    take->addEventListener(
        ui::GreenPriceButton::TRIGGERED, {this, [this] { NewsManager::getInstance().getNewsRewards(_news); }});
    _actionButton = column->add<ui::GreenPriceButton>();
    _actionButton->addEventListener(
        ui::GreenPriceButton::TRIGGERED, {this, [this] { NewsManager::getInstance().handleNewsAction(_news); }});
}

void UserNewsView::addWords(toolkit::VerticalGroup& column) {
    const auto addText = [&](const ui::TextFormat& format) {
        const auto text = column.add<GameTextField>(format);
        text->setWidth(TEXT_WIDTH);
        return text;
    };
    _title = addText(BitmapTextFormats::MEDIUM_46_WHITE.centred());
    _frame = column.add<toolkit::SimpleGroup>();
    _picture = _frame->add<NewsPicture>();
    _picture->margin().setTo(RIM);
    _frame->add<toolkit::ScaleImage>(ui::textureOf("tournament.frame"))->fill();
    _text = addText(BitmapTextFormats::MEDIUM_36_WHITE);
    _time = addText(BitmapTextFormats::MEDIUM_32_YELLOW);
}

void UserNewsView::initInstance() {
    SimpleGroup::initInstance();
    NewsManager::getInstance().addEventListener(
        NewsManager::EVENT_NEWS_FLAGS_CHANGED, {this, &UserNewsView::handleFlagsChanged});
}

void UserNewsView::setUserNews(const NewsPtr& news) {
    _news = news;
    _scrollable->setScrollProgress(0); // The one before may have been read to its end.
    const auto& content = news->contentData();
    show(*_title, content.title);
    _picture->show(content.bigPicture);
    _frame->setVisible(!content.bigPicture.empty());
    show(*_text, content.text);
    TimeController::addSecondsHandler({this, &UserNewsView::updateTime});
    updateTime();
    updateButtons();
    NewsManager::getInstance().readNews(news);
}

void UserNewsView::updateTime() {
    const int seconds = _news->secondsLeft();
    if (seconds <= 0) {
        TimeController::removeSecondsHandler({this, &UserNewsView::updateTime});
        _time->setTextKey("news.expired_text");
        _time->setVisible(true);
        return;
    }
    show(*_time, corelib::StringUtil::replacer(
                     _news->contentData().time, {{"time", data::TimeUtils::secondsToTimeString(seconds, true, true)}}));
}

/// What can be taken comes before what can be done.
void UserNewsView::updateButtons() {
    const auto& rewards = _news->userNews().rewards();
    const bool canTake = !rewards.empty() && !_news->areRewardsTaken();
    _rewardsGroup->setVisible(canTake);
    _rewardsContainer->removeAllChildren(true);
    if (canTake) {
        ui::RewardItemViewsProvider views(rewards);
        while (views.length() > 0)
            _rewardsContainer->add<ui::RewardSlot>(views.createNextView());
    }
    const auto& content = _news->contentData();
    _actionButton->setVisible(!canTake && content.hasButton());
    _actionButton->setText(content.buttonLabel);
}

/// Rewards count as taken at once, and are to be had again if the server was in trouble.
void UserNewsView::handleFlagsChanged(platform::Event& event) {
    if (_news && int(_news->userNews().news_id()) == *event.data<int>())
        updateButtons();
}

} // namespace game::screens
