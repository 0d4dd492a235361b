#include "game/screens/user/runes/UserRunesList.h"

#include "game/managers/ItemsManager.h"
#include "game/ui/background/Plate.h"

namespace game::screens {

using managers::ItemsManager;

namespace {

constexpr double HEIGHT = 200;
constexpr double EDGE = 4; // Of the plate: runes are cut there.
constexpr double ENDS_MARGIN = 16;

} // namespace

void UserRunesList::createChildren() {
    SimpleGroup::createChildren();
    ui::addPlate(*this);
    _strip = add<ui::TilesStrip>(ENDS_MARGIN, ENDS_MARGIN);
    _strip->margin().setTo(EDGE, EDGE, 0, 0);
    _strip->row()->setRenderByLayersEnabled(true);
    _strip->row()->setIgnoreInvisible(false);
    _strip->addEventListener(RuneSlot::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopPropagation();
        dispatchEventWith(RUNE_SELECTED_EVENT, false, dynamic_cast<RuneSlot&>(*event.target()).itemData());
    }));
    _emptyText = add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_36_WHITE, "user.runes.empty");
    _emptyText->center();
}

void UserRunesList::initInstance() {
    SimpleGroup::initInstance();
    setHeight(HEIGHT);
    fillWidth();
    ItemsManager::getInstance().addEventListener(ItemsManager::INVENTORY_CHANGED, {this, &UserRunesList::updateRunes});
    updateRunes();
}

void UserRunesList::updateRunes() {
    const auto& runes = ItemsManager::getInstance().runes();
    _strip->show<RuneSlot, RuneSlot::ItemPtr>(runes, &RuneSlot::setItemData);
    _strip->setVisible(!runes.empty());
    _emptyText->setVisible(runes.empty());
    setSelectedArtifactId(_selectedArtifactId);
}

void UserRunesList::setSelectedArtifactId(int artifactId) {
    _selectedArtifactId = artifactId;
    for (const auto& child : _strip->row()->children()) {
        auto& slot = dynamic_cast<RuneSlot&>(*child);
        slot.setSelected(slot.thingId() == artifactId);
        slot.clearTooltip(); // The screen tells all that it says, and it would lie on "Put on".
    }
}

} // namespace game::screens
