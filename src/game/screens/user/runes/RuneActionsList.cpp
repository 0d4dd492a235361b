#include "game/screens/user/runes/RuneActionsList.h"

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/VerticalGroup.h"

#include <algorithm>

namespace game::screens {

using toolkit::HorizontalAlign;
using toolkit::VerticalGroup;

namespace {

constexpr double WIDTH = 832;
constexpr double RIM = 14;
constexpr double GAP = 20;

} // namespace

void RuneActionsList::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill().center().margin().setTo(-RIM);
    const auto column = add<VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->fillWidth();
    const auto title = column->add<ui::AutoFitTextField>(
        WIDTH - 2 * GAP, ui::BitmapTextFormats::MEDIUM_66_WHITE, "runes.actions.title");
    title->setHorizontalGravity(HorizontalAlign::LEFT);
    title->margin().setTo(GAP, 0, GAP / 2, 0);

    const auto actions = column->add<VerticalGroup>(GAP);
    for (const auto action : RuneActions::ALL)
        _views.push_back(actions->add<RuneActionView>(action));
    actions->addEventListener(RuneActionView::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        choose(std::static_pointer_cast<RuneActionView>(event.target()->shared_from_this()));
    }));
}

void RuneActionsList::initInstance() {
    SimpleGroup::initInstance();
    setWidth(WIDTH);
    fillHeight();
}

void RuneActionsList::setSelectedRuneData(const data::SelectedRuneData& rune) {
    if (const auto former = std::exchange(_chosen, nullptr))
        former->setSelected(false);
    updateRune(rune);
}

void RuneActionsList::updateRune(const data::SelectedRuneData& rune) {
    _rune = rune;
    for (const auto& view : _views)
        view->setVisible(RuneActions::isPossible(view->action(), rune));
    if (_chosen && _chosen->visible())
        choose(_chosen);
    else // To take it off must be one's own wish.
        choose(*std::ranges::find_if(
            _views, [](const auto& view) { return view->visible() && view->action() != RuneAction::UNEQUIP; }));
}

void RuneActionsList::choose(const std::shared_ptr<RuneActionView>& view) {
    if (_chosen)
        _chosen->setSelected(false);
    _chosen = view;
    _chosen->setSelected(true);
    _bottomPanel->show(_rune, view->action());
}

} // namespace game::screens
