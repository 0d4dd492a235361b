#include "game/ui/rewards/CommonItemView.h"

#include "corelib/StringUtil.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/HScale3Bar.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

namespace game::ui {

using toolkit::Anchor;

namespace {

constexpr double COUNTER_RIGHT = 12;
constexpr double COUNTER_OVERHANG = 18; // Its ends are soft.

} // namespace

void CommonItemView::createChildren() {
    ButtonComponent::createChildren();
    const auto box = add<toolkit::SimpleGroup>();
    box->setSize(SIZE, SIZE);
    const auto icon = box->add<RecordImage>("", SIZE);
    icon->setVisible(true);
    icon->setTexture(_icon);
    icon->center();

    _counter = box->add<toolkit::SimpleGroup>();
    _counter->place(Anchor::BOTTOM_RIGHT, {.right = COUNTER_RIGHT});
    const auto ground = _counter->add<toolkit::HScale3Bar>(textureOf("item.counter_bg"), -1, 1);
    ground->fillWidth().place(Anchor::CENTER, {.left = -COUNTER_OVERHANG, .right = -COUNTER_OVERHANG});
    _counterText = _counter->add<GameTextField>(BitmapTextFormats::MEDIUM_30_GRADIENT);
    _counterText->center();
}

void CommonItemView::initInstance() {
    ButtonComponent::initInstance();
    setCount(_count);
    setEnabled(bool(_openInfo));
}

void CommonItemView::setCount(int count) {
    _count = count;
    _counter->setVisible(count != 0);
    _counterText->setText(corelib::StringUtil::getShortNumberString(count));
}

void CommonItemView::handleTriggered() {
    ButtonComponent::handleTriggered();
    toolkit::TooltipOrganizer::hideCurrentTooltip();
    _openInfo();
}

} // namespace game::ui
