#include "game/screens/combat/MatcherHintsView.h"

#include "game/combat/model/CombatManager.h"
#include "game/combat/speech/MessageViewFactory.h"
#include "game/ui/GameImage.h"
#include "platform/Random.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

using combat::CombatManager;

namespace {

constexpr double HEIGHT = 400;
constexpr double TEXT_WIDTH = 660;
constexpr double BORDER = 30;

} // namespace

void MatcherHintsView::createChildren() {
    ButtonComponent::createChildren();
    const auto area = add<toolkit::SimpleGroup>();
    area->setSize(WIDTH, HEIGHT);
    _panel = area->add<toolkit::SimpleGroup>();
    _panel->center();
    const auto background = _panel->add<toolkit::ScaleImage>(ui::textureOf("leagues.user_nick_bg"));
    background->fill();
    background->margin() = {-BORDER, -BORDER, -BORDER, -BORDER};
    _panel->setVisible(false);
}

void MatcherHintsView::requestHints() {
    CombatManager::getInstance().requestGetMatchmakingHints(whileAlive([this](const CombatManager::Hints& hints) {
        _hints.clear();
        for (const auto& hint : hints)
            _hints.push_back(combat::MessageContent::parse(hint.content()));
        platform::Random::shuffle(_hints);
        showHint();
    }));
}

void MatcherHintsView::handleTriggered() {
    ButtonComponent::handleTriggered();
    ++_index;
    showHint();
}

void MatcherHintsView::showHint() {
    if (_hints.empty())
        return;
    if (_hint)
        _hint->dispose();
    _hint = combat::MessageViewFactory::createMessageView(_hints[_index % _hints.size()], TEXT_WIDTH);
    _panel->addChild(_hint);
    _panel->setVisible(true);
}

} // namespace game::screens
