#include "game/ui/cards/UpgradableSpellCard.h"

#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/Filters.h"
#include "proto/Amounts.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"

namespace game::ui {

using data::ItemsUtils;
using toolkit::Anchor;

namespace {

constexpr double DELTA_SECONDS = 0.5;

} // namespace

void UpgradableSpellCard::createChildren() {
    SpellCard::createChildren();
    _level = add<GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_LEFT);
    _level->place(Anchor::CENTER, {.right = 237, .top = 340}).onLayer(2);
    _level->setText("1");
    _progressBar = add<CardProgressBar>();
    _progressBar->place(Anchor::CENTER, {.left = 46, .top = 340}).onLayer(5);
}

void UpgradableSpellCard::setItemData(std::shared_ptr<data::ItemData> itemData) {
    _itemData = std::move(itemData);
    const auto& artikul = _itemData->artikulDic();
    if (!artikul)
        return;
    _count = _itemData->currentDurab();
    setSpell(dic().getSpell(artikul->spell_id()), levelOfCard());
    showQuality(proto::Amounts::at(artikul->art_skills(), proto::items::ArtSkills::AS_QUALITY));
    showProgress();
    updateIndicator();
    updateColors(_count);
}

int UpgradableSpellCard::levelOfCard() const {
    return _itemData->artifactInfo()->has_level() ? _itemData->artifactInfo()->level() : 1;
}

void UpgradableSpellCard::showProgress() {
    const int level = levelOfCard();
    _level->setText(std::to_string(level));

    const auto* nextLevel = ItemsUtils::findLevel(*_itemData, level + 1);
    _requiredCount = nextLevel ? nextLevel->requirement_count() : _count == 0 ? 1 : -1;
    if (isAtMaxLevel()) {
        _progressBar->showMax();
    } else {
        _progressBar->setMaximum(_requiredCount);
        _progressBar->moveTo(_count);
    }
}

void UpgradableSpellCard::setShowIndicator(bool isShown) {
    _isIndicatorAllowed = isShown;
    updateIndicator();
}

void UpgradableSpellCard::updateIndicator() {
    const bool isWanted = _isIndicatorAllowed && !isAtMaxLevel() && _count >= _requiredCount;
    if (isWanted && !_indicator) {
        _indicator = add<GameImage>("index.buttons.indicator");
        _indicator->place(Anchor::TOP_RIGHT, {.right = -10, .top = -10}).onLayer(6);
    } else if (!isWanted && _indicator) {
        std::exchange(_indicator, nullptr)->removeFromParent(true);
    }
}

void UpgradableSpellCard::updateColors(int count) {
    face()->setFilter(count > 0 ? nullptr : FilterConsts::darkGrayScale());
}

void UpgradableSpellCard::showDelta(platform::Callback<void()> completeCallback) {
    updateColors(_count + _delta);
    if (isAtMaxLevel())
        completeCallback();
    else
        _progressBar->moveTo(_count + _delta, DELTA_SECONDS, std::move(completeCallback));
}

} // namespace game::ui
