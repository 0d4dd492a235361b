#include "game/screens/medals/MedalsScreen.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/MedalsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/screens/medals/MedalInfo.h"
#include "game/screens/user/runes/NameRibbon.h"
#include "game/ui/header/Header.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"
#include "toolkit/stage/StageSizeProcessor.h"

#include <algorithm>
#include <tuple>

namespace game::screens {

using managers::MedalsManager;
using managers::TriggersManager;
using toolkit::Anchor;
using toolkit::VerticalAlign;
using ui::HeaderCounterTypes;

namespace {

constexpr double CARDS_GAP = 20;
constexpr double ENDS_MARGIN = 40;
constexpr double FOOTER_HEIGHT = 110;

} // namespace

MedalsScreen::MedalsScreen() {
    setBackground("world.bg.blur");
    header.counterTypes = {HeaderCounterTypes::PET_FOOD, HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    header.titleKey = "module.medals.title";
    setPlaylist("medals");
}

void MedalsScreen::createChildren() {
    BaseScreen::createChildren();
    _strip = add<toolkit::HorizontalScrollableGroup>();
    _strip->fill();
    _strip->margin().setTo(0, 0, ui::Header::HEIGHT, FOOTER_HEIGHT);
    _strip->setHAlign(toolkit::HorizontalAlign::CENTER);
    _strip->setVAlign(VerticalAlign::CENTER);
    _strip->contentPadding().setTo(ENDS_MARGIN, ENDS_MARGIN, 0, 0);
    _medalsContainer = platform::create<toolkit::HorizontalGroup>(CARDS_GAP);
    _medalsContainer->setRenderByLayersEnabled(true);
    _medalsContainer->setIgnoreInvisible(false);
    _strip->addContentObject(_medalsContainer);
    _strip->offsetChangedCallback = {this, &MedalsScreen::fillNearCards};

    const auto footer = add<toolkit::SimpleGroup>();
    footer->place(Anchor::BOTTOM, {.bottom = 30});
    _medalsProgressText = addRibbon(*footer)->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_50_WHITE);
}

/// How far the player is on the way to each medal may be minutes old: it is asked anew before anything is shown.
void MedalsScreen::initInstance() {
    BaseScreen::initInstance();
    setContentReady(false);
    auto& triggers = TriggersManager::getInstance();
    triggers.addEventListener(TriggersManager::TRIGGERS_CHANGED, {this, &MedalsScreen::handleTriggersChanged});
    triggers.requestGetTriggerValues();
}

void MedalsScreen::handleTriggersChanged() {
    TriggersManager::getInstance().removeEventListener(
        TriggersManager::TRIGGERS_CHANGED, {this, &MedalsScreen::handleTriggersChanged});
    dic().addEventListener(dictionary::DictionariesManager::PROCESSED, {this, &MedalsScreen::showMedals});
    showMedals();
    setContentReady(true);
}

void MedalsScreen::showMedals() {
    const auto& manager = MedalsManager::getInstance();
    std::vector<MedalInfo::MedalPtr> medals;
    for (const auto& medal : dic().medals())
        if (medal->medal_ranks_size() > 0)
            medals.push_back(medal);
    const auto order = [&](const MedalInfo::MedalPtr& medal) {
        const int id = medal->medal_id();
        return std::tuple(!manager.medalHasRewards(id), manager.isMedalCompleted(id), medal->sort_order());
    };
    std::ranges::stable_sort(medals, {}, order);

    _medalsContainer->removeAllChildren(true);
    for (const auto& medal : medals)
        _medalsContainer->add<MedalInfo>(medal);
    fillNearCards();
    _medalsProgressText->setTextKey(
        "medals.medals_completed", std::to_string(manager.completedMedals()) + "/" + std::to_string(medals.size()));
}

/// Those in the window, and as far beside it. The pictures of hundreds would fill a phone's memory.
void MedalsScreen::fillNearCards() {
    const double window = toolkit::StageSizeProcessor::width();
    double left = _strip->scrollOffset();
    for (const auto& card : _medalsContainer->children()) {
        static_cast<MedalInfo&>(*card).setNear(left < 2 * window && left + MedalInfo::WIDTH > -window);
        left += MedalInfo::WIDTH + CARDS_GAP;
    }
}

} // namespace game::screens
