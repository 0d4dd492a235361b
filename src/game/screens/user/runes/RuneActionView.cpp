#include "game/screens/user/runes/RuneActionView.h"

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

using toolkit::VerticalAlign;
using ui::GameImage;

namespace {

constexpr double WIDTH = 740, HEIGHT = 120;
constexpr double RIM = 14;
constexpr double GAP = 40;

} // namespace

void RuneActionView::createChildren() {
    ButtonComponent::createChildren();
    _bg = add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"));
    _bg->fill().center().margin().setTo(-RIM);
    const auto row = add<toolkit::HorizontalGroup>(GAP, VerticalAlign::CENTER);
    row->place(toolkit::Anchor::LEFT, {.left = GAP});
    const auto dot = row->add<toolkit::SimpleGroup>();
    dot->add<GameImage>("pager.dot")->center();
    _activeDot = dot->add<GameImage>("pager.dot_active");
    _activeDot->center();
    row->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_36_WHITE, RuneActions::textKey(_action));
}

void RuneActionView::initInstance() {
    ButtonComponent::initInstance();
    setSize(WIDTH, HEIGHT);
    setSelected(false);
}

void RuneActionView::setSelected(bool isSelected) {
    _bg->setTexture(ui::textureOf(isSelected ? "round_bg.big_gold" : "round_bg.big"));
    _activeDot->setVisible(isSelected);
}

} // namespace game::screens
