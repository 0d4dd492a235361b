/*
 * Builds what the rows of an avatar list have in common: a background, a group of slots and the
 * handling of taps on them. createChildren() makes the slots group without adding it to anything,
 * so a subclass calls the base first and then puts the group into its own layout. A tap on a slot
 * ends up in handleSlotTriggered(), where the subclass answers it. What lies in the slots is read
 * by updateSlots(), first from initInstance().
 */
#include "game/screens/user/runes/AvatarRow.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ItemsManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "proto/dictionary/avatars.pb.h"

namespace game::screens {

using managers::ItemsManager;
using toolkit::Anchor;
using toolkit::VerticalAlign;

namespace {

constexpr double RIM = 14;
constexpr double SLOTS_GAP = 16;
constexpr double WIDTH = 894, HEIGHT = 235;

} // namespace

void AvatarRow::createChildren() {
    SimpleGroup::createChildren();
    _bg = add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"));
    _bg->fill().center().margin().setTo(-RIM);
    slots = platform::create<toolkit::HorizontalGroup>(SLOTS_GAP, VerticalAlign::CENTER);
    // The slot's own event goes no further than this group. The cast by reference throws if the
    // target is not itself a WornSlot.
    slots->addEventListener(WornSlot::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        handleSlotTriggered(dynamic_cast<WornSlot&>(*event.target()));
    }));
}

void AvatarRow::initInstance() {
    SimpleGroup::initInstance();
    ItemsManager::getInstance().addEventListener(
        ItemsManager::CONTAINERS_ENABLED_CHANGED, {this, &AvatarRow::updateTouchable});
    // The listener only hears of later changes, so the present state is read once here.
    updateTouchable();
    updateSlots();
}

void AvatarRow::updateTouchable() {
    setTouchable(ItemsManager::getInstance().containersEnabled());
}

void AvatarRow::setSelected(bool isSelected) {
    _bg->setTexture(ui::textureOf(isSelected ? "round_bg.big_gold" : "round_bg.big"));
}

// Id 0 stands for no thing and finds nothing, whatever the slots hold.
std::shared_ptr<WornSlot> AvatarRow::findSlot(int thingId) const {
    if (thingId != 0)
        for (const auto& child : slots->children())
            if (const auto slot = std::dynamic_pointer_cast<WornSlot>(child); slot->thingId() == thingId)
                return slot;
    return nullptr;
}

void AvatarWithFiveSlots::createChildren() {
    AvatarRow::createChildren();
    const auto name = add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_30_GRADIENT);
    name->place(Anchor::TOP, {.top = 12});
    // Takes a copy of the id, so the provider does not depend on the row. An unknown cult gives an
    // empty name.
    name->setTextProvider([id = cultId()] {
        const auto cult = dic().getCult(id);
        return cult ? cult->title() : std::string();
    });
    addChild(slots);
    slots->place(Anchor::BOTTOM, {.bottom = 16});
    slots->addOrRemoveItems([this] { return createSlot(); }, SLOTS_TO_SHOW);
}

void AvatarWithFiveSlots::initInstance() {
    AvatarRow::initInstance();
    setSize(WIDTH, HEIGHT);
}

} // namespace game::screens
