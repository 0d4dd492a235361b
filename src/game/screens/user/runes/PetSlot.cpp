/*
 * Draws a pet in a square face, with a fill for one still being collected and a mark for a hungry
 * one. update() hides the fill first and then picks one of three looks: empty, collected or in
 * progress. The fill is an image as large as its texture, of which a mask lets only the lower part
 * be seen.
 */
#include "game/screens/user/runes/PetSlot.h"

#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using data::ItemsUtils;

namespace {

constexpr double MARK_OVERHANG = 6;

} // namespace

void PetSlot::createChildren() {
    WornItemSlot::createChildren();
    _face = add<SquareSlotFace>(_emptyIconKey);
    _progress = platform::create<ui::GameImage>("pet.slot_bg_progress");
    _progress->center().onLayer(2);
    _face->addChildAt(_progress, 1);
    // Starts without any size; showProgress() gives it one before the image is made visible.
    _progressMask = platform::create<display::Quad>(0.0, 0.0);
    _progress->setMask(_progressMask);

    _hungryMark = add<ui::GameImage>("indicator");
    _hungryMark->place(toolkit::Anchor::TOP_RIGHT, {.right = -MARK_OVERHANG}).onLayer(5);
    // Undoes the scale of the slot: at 0.6875 the mark gets about 1.45, and both together give 1.
    _hungryMark->setScale(1 / _scale); // It is as large everywhere.
}

void PetSlot::initInstance() {
    WornItemSlot::initInstance();
    setSize(SquareSlotFace::SIZE, SquareSlotFace::SIZE);
    setScale(_scale);
    update();
}

void PetSlot::update() {
    const auto& pet = itemData();
    const bool isCollected = pet && ItemsUtils::isPetCollected(*pet);
    // A pet still being collected gets no mark, whatever its satiety.
    _hungryMark->setVisible(isCollected && pet->satiety() <= 0);
    _progress->setVisible(false);
    if (!pet) {
        _face->showNothing();
    } else if (isCollected) {
        const auto spell = dic().getSpell(pet->artikulDic()->spell_id());
        // A collected pet shows its spell's small icon, or its own picture when the spell is not
        // known.
        _face->showPicture(spell ? spell->small_icon() : pet->artikulDic()->picture());
    } else {
        _face->showPicture(pet->artikulDic()->picture());
        const auto* next = ItemsUtils::getNextLevel(*pet);
        // Without a next level, or with a requirement of 0, there is no share to work out. The
        // cast keeps the fraction: 3 of 12 gives 0.25, where whole numbers would give 0.
        if (next && next->requirement_count() > 0)
            showProgress(double(pet->currentDurab()) / next->requirement_count());
    }
}

/// With all of it there is nothing left to show.
void PetSlot::showProgress(double share) {
    if (share >= 1)
        return;
    const double height = _progress->height();
    // Cut to whole units, and never below 0. At a height of 100 and a share of 0.25 the mask is 25
    // high and starts at y = 75, so the fill grows upwards.
    const double reached = std::trunc(height * std::max(share, 0.0));
    _progress->setVisible(true);
    _progressMask->setY(height - reached);
    _progressMask->resize(_progress->width(), reached);
}

} // namespace game::screens
