#include "game/screens/news/UserNewsBanner.h"

#include "toolkit/component/ScaleImage.h"

namespace game::screens {

using toolkit::Anchor;

namespace {

constexpr double WIDTH = 600, HEIGHT = 200;
constexpr double TEXT_WIDTH = 540;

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
        auto format = ui::BitmapTextFormats::MEDIUM_46_WHITE;
        format.align = "center";
        const auto title = add<ui::GameTextField>(format);
        title->setWidth(TEXT_WIDTH);
        title->setText(content.title.empty() ? "@title@" : content.title);
        title->center();
    }
    const auto frame = add<toolkit::ScaleImage>(ui::textureOf("news.selector"));
    frame->fill();
    frame->setVisible(false);
    _selectIndicator = frame;
    _attentionIndicator = add<ui::GameImage>("indicator");
    _attentionIndicator->place(Anchor::TOP_RIGHT);
    updateIndicator();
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
