#include "game/screens/news/UserNewsBanner.h"

#include "game/navigation/ScreenNames.h"
#include "game/screens/settings/SettingsScreen.h"
#include "toolkit/component/ScaleImage.h"

#include <map>

namespace game::screens {

using toolkit::Anchor;

namespace {

constexpr double WIDTH = 600, HEIGHT = 200;
constexpr double TEXT_WIDTH = 370, TEXT_LEFT = 195;
constexpr double EMBLEM_SIZE = 136, EMBLEM_LEFT = 36;
constexpr double HALO_WIDTH = 340, HALO_LEFT = EMBLEM_LEFT + (EMBLEM_SIZE - HALO_WIDTH) / 2;

/// What it is about, by what it gives or where it leads.
const char* emblemOf(const managers::NewsManager::NewsPtr& news) {
    static const std::map<std::string_view, const char*> OF_SCREENS{{ScreenNames::SETTINGS, "settings.emblem.main"},
        {ScreenNames::TOURNAMENT, "index.tournament.button"}, {ScreenNames::RATING, "index.rating.button"},
        {ScreenNames::MEDALS, "index.collections.button"}, {ScreenNames::MINI_RATINGS, "index.mini_ratings.button"}};
    const auto& content = news->contentData();
    if (!news->userNews().rewards().empty())
        return "news.emblem.gift";
    if (content.buttonScreenTab == SettingsScreenTabs::PROMO)
        return "settings.emblem.promo";
    const auto emblem = OF_SCREENS.find(content.buttonScreenName);
    return emblem == OF_SCREENS.end() ? "news.emblem.story" : emblem->second;
}

} // namespace

void UserNewsBanner::createChildren() {
    SelectableItem::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("rating.achievement_bg"))->fill();
    const auto& content = _news->contentData();
    if (!content.smallPicture.empty()) {
        const auto picture = add<NewsPicture>();
        picture->show(content.smallPicture);
        picture->center();
    } else {
        addTitle(content.title);
    }
    const auto frame = add<toolkit::ScaleImage>(ui::textureOf("news.selector"));
    frame->fill();
    frame->setVisible(false);
    _selectIndicator = frame;
    _attentionIndicator = add<ui::GameImage>("indicator");
    _attentionIndicator->place(Anchor::TOP_RIGHT);
    updateIndicator();
}

void UserNewsBanner::addTitle(const std::string& words) {
    const auto halo = add<ui::GameImage>("rewards.halo");
    halo->setSize(HALO_WIDTH, HEIGHT);
    halo->place(Anchor::LEFT, {.left = HALO_LEFT});
    const auto emblem = add<ui::GameImage>(emblemOf(_news));
    emblem->setSize(EMBLEM_SIZE, EMBLEM_SIZE);
    emblem->place(Anchor::LEFT, {.left = EMBLEM_LEFT});

    const auto title = add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_46_WHITE.centred());
    title->setWidth(TEXT_WIDTH);
    title->setText(words.empty() ? "@title@" : words);
    title->place(Anchor::LEFT, {.left = TEXT_LEFT});
}

void UserNewsBanner::initInstance() {
    SelectableItem::initInstance();
    setSize(WIDTH, HEIGHT);
}

void UserNewsBanner::setSelected(bool isSelected) {
    _selectIndicator->setVisible(isSelected);
    SelectableItem::setSelected(isSelected);
}

void UserNewsBanner::updateIndicator() {
    _attentionIndicator->setVisible(_news->needsAttention());
}

} // namespace game::screens
