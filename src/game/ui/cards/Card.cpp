#include "game/ui/cards/Card.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/items.pb.h"

namespace game::ui {

using toolkit::Anchor;

namespace {

constexpr double MARK_SIZE = 48;

} // namespace

void Card::createChildren() {
    SimpleGroup::createChildren();
    _face = add<RecordImage>();
    _face->setSize(WIDTH, HEIGHT);
    _face->onLayer(1);
    _rim = add<RecordImage>();
    _rim->setSize(WIDTH, HEIGHT);
    _rim->onLayer(1);
    _typeIcon = add<RecordImage>("", MARK_SIZE);
    _typeIcon->place(Anchor::CENTER, {.left = 228, .bottom = 345}).onLayer(3);
    _qualityIcon = add<RecordImage>("", MARK_SIZE);
    _qualityIcon->place(Anchor::CENTER, {.right = 228, .bottom = 345}).onLayer(4);
    _picture = add<RecordImage>();
    _picture->center().onLayer(7);
    _amount = add<GameTextField>(BitmapTextFormats::MEDIUM_60_GOLD);
    _amount->place(Anchor::BOTTOM, {.bottom = 22}).onLayer(7);
}

void Card::initInstance() {
    SimpleGroup::initInstance();
    setSize(WIDTH, HEIGHT);
}

void Card::showFace(const std::string& dicLink) {
    _face->setLink(dicLink.empty() ? dic().getArt("rune_card.front_side") : dicLink);
}

void Card::showPlainFace(const std::string& pictureLink) {
    showFace({});
    _picture->setLink(pictureLink);
}

void Card::showQuality(int qualityId) {
    const auto quality = dic().getItemQuality(qualityId);
    _qualityIcon->setLink(quality ? quality->card_icon() : "");
    _rim->setLink(quality ? dic().getArt("card.rim") : "");
    _rim->setColor(quality ? quality->color() : 0xFFFFFF);
}

void Card::showType(const std::string& iconLink) {
    _typeIcon->setLink(iconLink);
}

void Card::showAmount(const std::string& amount) {
    _amount->setText(amount);
}

} // namespace game::ui
