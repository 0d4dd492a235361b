#include "game/screens/events/EventSubscriptionScreen.h"

#include "game/data/EventsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/RecordImage.h"
#include "game/ui/background/Plate.h"
#include "proto/dictionary/offers.pb.h"

namespace game::screens {

using toolkit::Anchor;
using toolkit::SimpleGroup;

namespace {

constexpr double WIDTH = 460, HEIGHT = 670;
constexpr double TITLE_WIDTH = 400, TITLE_HEIGHT = 126;

} // namespace

void EventSubscriptionScreen::addContent(SimpleGroup& area) {
    const auto subscription = dic().getIntervalReward(tag(data::EventsConsts::META_SUBSCRIPTION));
    if (!subscription)
        return;
    ui::addLight(area, LIGHT);
    const auto box = area.add<SimpleGroup>();
    box->setSize(WIDTH, HEIGHT);
    box->center();
    box->add<ui::RecordImage>(subscription->big_icon(), HEIGHT)->center();
    const auto title = box->add<SimpleGroup>();
    title->setSize(TITLE_WIDTH, TITLE_HEIGHT);
    title->place(Anchor::TOP);
    const auto words = title->add<ui::AutoFitTextField>(TITLE_WIDTH, ui::BitmapTextFormats::MEDIUM_40_WHITE);
    words->setTextProvider([id = subscription->item_id()] {
        const auto present = dic().getIntervalReward(id);
        return present ? present->title() : std::string();
    });
    words->center();
}

} // namespace game::screens
