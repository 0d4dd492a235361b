/*
 * Stacks one row per avatar in a scrolling window and keeps one thing and one avatar selected. The
 * rows are made once in createChildren(); later updates only refill their slots. Selecting a thing
 * finds its row and slot, marks the slot and then selects the row's cult. After each refill the
 * selection is made anew from the remembered thing id, because that thing may now lie in another
 * slot or in none.
 */
#include "game/screens/user/runes/AvatarsList.h"

#include "game/managers/AvatarsManager.h"
#include "game/ui/GameImage.h"

#include <algorithm>

namespace game::screens {

using toolkit::HorizontalAlign;
using toolkit::VerticalGroup;

namespace {

constexpr double RIM = 14;
constexpr double GAP = 10;
constexpr double ROWS_GAP = 20;
constexpr double ABOVE_ROWS = 18, BELOW_ROWS = 18;

} // namespace

void AvatarsList::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill().center().margin().setTo(-RIM);

    column = add<VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->fill();
    _window = column->add<toolkit::VerticalScrollableGroup>();
    _window->fill();
    _window->setHAlign(HorizontalAlign::CENTER);
    _window->contentPadding().setTo(0, 0, ABOVE_ROWS, BELOW_ROWS);
    const auto avatars = platform::create<VerticalGroup>(ROWS_GAP);
    avatars->setIgnoreInvisible(false);
    for (const int cultId : managers::AvatarsManager::getInstance().cultIdsWithAvatars())
        if (const auto row = createRow(cultId)) {
            // Each row is kept twice, in the group for display and in _rows for searching, in the
            // same order. scrollToCult() counts on that order.
            avatars->addChild(row);
            _rows.push_back(row);
        }
    _window->addContentObject(avatars);
}

void AvatarsList::initInstance() {
    SimpleGroup::initInstance();
    setWidth(_listWidth);
    fillHeight();
}

void AvatarsList::setSelectedThingId(int thingId) {
    _selectedThingId = thingId;
    // The old mark is taken off first, so that choosing the same slot again leaves it marked.
    if (_selectedSlot)
        _selectedSlot->setSelected(false);
    const auto row = findRow(thingId);
    _selectedSlot = row ? row->findSlot(thingId) : nullptr;
    if (_selectedSlot)
        _selectedSlot->setSelected(true);
    setSelectedCultId(row ? row->cultId() : 0);
}

// The first row with the thing is taken, but the row of _lastCultId replaces it if it has the
// thing too. With rows for cults 1, 2 and 3 that all show it and 2 as the last, row 1 is found, 2
// takes its place and 3 changes nothing.
std::shared_ptr<AvatarRow> AvatarsList::findRow(int thingId) const {
    std::shared_ptr<AvatarRow> found;
    for (const auto& row : _rows)
        if ((!found || row->cultId() == _lastCultId) && row->findSlot(thingId))
            found = row;
    return found;
}

void AvatarsList::setSelectedCultId(int cultId) {
    _selectedCultId = cultId;
    // Zero clears the selection but not the memory, so findRow() can return to the same avatar
    // when the thing turns up again.
    if (cultId != 0)
        _lastCultId = cultId;
    for (const auto& row : _rows)
        row->setSelected(row->cultId() == cultId);
}

void AvatarsList::updateRows() {
    for (const auto& row : _rows)
        row->updateSlots();
    setSelectedThingId(_selectedThingId);
}

void AvatarsList::scrollToCult(int cultId) {
    const auto found = std::ranges::find(_rows, cultId, [](const auto& row) { return row->cultId(); });
    // The position is a share from 0 to 1: the third of five rows gives 2 / 4 = 0.5. A single row
    // would mean dividing by zero, and an unknown cult leaves the window where it is.
    if (found != _rows.end() && _rows.size() > 1)
        _window->scrollTo(double(found - _rows.begin()) / double(_rows.size() - 1));
}

} // namespace game::screens
