#include "game/ui/rewards/RewardEntry.h"

#include "game/data/ItemsUtils.h"
#include "game/data/RewardsUtils.h"
#include "game/data/TimeUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/ItemsManager.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/GameImage.h"
#include "game/ui/cards/CardInfoWindow.h"
#include "game/ui/cards/CardsFactory.h"
#include "game/ui/cards/ResourceCard.h"
#include "game/ui/cards/SkinCard.h"
#include "game/ui/rewards/ItemView.h"
#include "game/ui/tooltips/RatingTooltip.h"
#include "game/ui/tooltips/ResourceTooltip.h"
#include "game/ui/tooltips/SlotTicketTooltip.h"
#include "proto/Amounts.h"
#include "proto/common.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/items.pb.h"

namespace game::ui {

using data::ItemData;
using data::ItemsUtils;
using data::RewardsUtils;
using navigation::IPlayerWindows;
using navigation::ScreenManager;
using platform::create;
using Kind = proto::common::reward::Id;
using ViewPtr = RewardEntry::ViewPtr;
namespace records = proto::main::dictionaryData;

namespace {

class ResourceReward final : public RewardEntry {
public:
    explicit ResourceReward(const data::ResourceRewardData& data)
        : _data(data), _resource(dic().getResource(data.resourceId)) {}
    bool isKnown() const { return _resource != nullptr; }

    std::string name() const override { return _resource->title(); }
    std::string takenText() const override { return getText("reward_taken.resources"); }
    ViewPtr createItemView() const override {
        const auto& icon = _resource->has_medium_icon() ? _resource->medium_icon() : _resource->small_icon();
        const auto view = create<CommonItemView>(
            textureOfLink(icon), _data.quantity, [data = _data] { createResourceInfoWindow(data)->open(); });
        view->setTooltip<ResourceTooltip>(_data.resourceId);
        return view;
    }
    ViewPtr createCard() const override {
        return CardsFactory::createCardForResource(_data.resourceId, _data.quantity);
    }
    std::shared_ptr<Card3D> createCard3D() const override {
        return CardsFactory::createCard3DForResource(_data.resourceId, _data.quantity);
    }

    int amount() const override { return _data.quantity; }
    int qualityId() const override { return ResourceCard::qualityId(); }
    int resourceId() const override { return _data.resourceId; }

private:
    data::ResourceRewardData _data;
    std::shared_ptr<const records::Resource> _resource;
};

class ItemReward : public RewardEntry {
public:
    explicit ItemReward(std::shared_ptr<ItemData> data) : item(std::move(data)) {}
    bool isKnown() const { return item->artikulDic() != nullptr; }

    /// Each pet has a name of its own.
    std::string name() const override {
        if (item->typeId() == proto::items::ItemTypes::ITEM_TYPE_PET)
            return title();
        const auto type = dic().getItemType(item->typeId());
        return type ? type->title() : "";
    }
    std::string takenText() const override { return getText("reward_taken.item"); }
    ViewPtr createItemView() const override { return create<ItemView>(item); }
    ViewPtr createCard() const override { return CardsFactory::createCardForItem(item, amount()); }
    std::shared_ptr<Card3D> createCard3D() const override { return CardsFactory::createCard3DForItem(item, amount()); }

    std::string title() const override {
        const auto known = spell();
        return known ? known->title() : item->artikulDic()->title();
    }
    int amount() const override { return item->currentDurab(); }
    std::string description() const override {
        const std::string& ofItem = item->artikulDic()->description();
        const auto known = spell();
        if (!known)
            return ofItem;
        return item->typeId() == proto::items::ItemTypes::ITEM_TYPE_PET ? ofItem + "\n\n" + known->description()
                                                                        : known->description();
    }
    int qualityId() const override {
        return proto::Amounts::at(item->artikulDic()->art_skills(), proto::items::ArtSkills::AS_QUALITY);
    }

protected:
    std::shared_ptr<const records::Spell> spell() const { return dic().getSpell(item->artikulDic()->spell_id()); }

    std::shared_ptr<ItemData> item;
};

/// So many of an artikul at once. The player may have no use for them.
class ItemQuantityReward final : public ItemReward {
public:
    ItemQuantityReward(const data::ItemQuantityRewardData& data, std::map<int, int>* quantities)
        : ItemReward(itemBefore(data, quantities)), _data(data),
          _isNew(isKnown() && !item->artikulDic()->has_container() && quantities && item->currentDurab() == 0) {
        if (quantities)
            (*quantities)[data.artikulId] += data.itemQuantity;
    }

    std::shared_ptr<Card3D> createCard3D() const override {
        return CardsFactory::createCard3DForItem(item, _data.itemQuantity);
    }
    ViewPtr createRefundCard() const override {
        const int refunded = resourceId();
        return refunded == 0 ? nullptr
                             : CardsFactory::createCardForResource(refunded, _data.refundResources.amount(refunded));
    }

    int amount() const override { return isRefunded() ? 0 : _data.itemQuantity; }
    std::string description() const override {
        return isRefunded() ? getText("items.refund_text") : ItemReward::description();
    }
    int resourceId() const override {
        return isRefunded() && !_data.refundResources.isZero() ? _data.refundResources.getResourceId() : 0;
    }
    bool isNewCard() const override { return _isNew; }

private:
    bool isRefunded() const { return _data.refundQuantity > 0; }

    /// The player's own card, as it was before this reward: its events may have come already.
    static std::shared_ptr<ItemData> itemBefore(
        const data::ItemQuantityRewardData& data, const std::map<int, int>* quantities) {
        const auto own = managers::ItemsManager::getInstance().getEquipmentByArtikul(data.artikulId);
        if (own && !quantities)
            return own;
        const auto item = own ? std::make_shared<ItemData>(std::make_shared<ItemData::Info>(*own->artifactInfo()))
                              : ItemsUtils::generateItemDataFromArtikul(data.artikulId);
        int before = data.itemQuantity;
        if (quantities) {
            const auto held = quantities->find(data.artikulId);
            before = held == quantities->end() ? 0 : held->second;
        }
        item->setCurrentDurab(before);
        return item;
    }

    data::ItemQuantityRewardData _data;
    bool _isNew;
};

class IntervalReward final : public RewardEntry {
public:
    explicit IntervalReward(const data::IntervalRewardData& data)
        : _data(data), _record(dic().getIntervalReward(data.itemId)) {}
    bool isKnown() const { return _record != nullptr; }

    std::string name() const override { return getText("items.interval_reward.type"); }
    std::string takenText() const override { return getText("reward_taken.interval_reward"); }
    ViewPtr createItemView() const override {
        return create<CommonItemView>(
            textureOfLink(_record->micro_icon()), 0, [data = _data] { createIntervalRewardInfoWindow(data)->open(); });
    }
    ViewPtr createCard() const override { return CardsFactory::createCardForIntervalReward(_data.itemId); }
    std::shared_ptr<Card3D> createCard3D() const override {
        return CardsFactory::createCard3DForIntervalReward(_data.itemId);
    }

    std::string title() const override { return _record->title(); }
    std::string description() const override {
        return _record->description() + "\n\n" + getText("items.subscription_duration") + " " +
               data::TimeUtils::intervalToString(unsigned(_data.duration));
    }

private:
    data::IntervalRewardData _data;
    std::shared_ptr<const records::IntervalReward> _record;
};

class SlotTicketsReward final : public RewardEntry {
public:
    explicit SlotTicketsReward(int count) : _count(count) {}
    bool isKnown() const { return _count != 0; }

    std::string name() const override { return getText("items.slot_tickets.type"); }
    std::string takenText() const override { return getText("reward_taken.slot_ticket"); }
    ViewPtr createItemView() const override {
        const auto view = create<CommonItemView>(textureOf("slot_ticket_icon.medium"), _count);
        view->setTooltip<SlotTicketTooltip>();
        return view;
    }
    ViewPtr createCard() const override { return CardsFactory::createCardForSlotTickets(_count); }
    std::shared_ptr<Card3D> createCard3D() const override { return CardsFactory::createCard3DForSlotTickets(_count); }

    std::string title() const override { return getText("items.slot_tickets.card_title"); }
    int amount() const override { return _count; }
    std::string description() const override { return getText("items.slot_tickets.description"); }

private:
    int _count;
};

class SkinReward final : public RewardEntry {
public:
    explicit SkinReward(std::shared_ptr<const records::Avatar> avatar) : _avatar(std::move(avatar)) {}
    bool isKnown() const { return true; }

    std::string name() const override { return getText("reward.skin"); }
    std::string takenText() const override { return getText("reward_taken.skin"); }
    ViewPtr createItemView() const override { return create<CommonItemView>(textureOfLink(_avatar->avatar_icon())); }
    ViewPtr createCard() const override { return CardsFactory::createCardForSkin(_avatar); }
    std::shared_ptr<Card3D> createCard3D() const override { return CardsFactory::createCard3DForSkin(_avatar); }

    std::string title() const override { return getText("skin.card_title"); }
    int amount() const override { return 0; }
    std::string description() const override {
        const auto cult = dic().getCult(int(_avatar->cult_id()));
        return getText("skin.card_description") + (cult ? " " + cult->title() : "");
    }
    int qualityId() const override { return SkinCard::qualityId(); }

private:
    std::shared_ptr<const records::Avatar> _avatar;
};

class RatingReward final : public RewardEntry {
public:
    explicit RatingReward(int points) : _points(points) {}
    bool isKnown() const { return _points != 0; }

    std::string name() const override { return getText("reward.rating"); }
    std::string takenText() const override { return getText("reward_taken.rating"); }
    ViewPtr createItemView() const override {
        const auto view = create<CommonItemView>(textureOf("rating_icon.big"), _points);
        view->setTooltip<RatingTooltip>();
        return view;
    }
    bool hasCard() const override { return false; }

private:
    int _points;
};

class AvatarReward final : public RewardEntry {
public:
    explicit AvatarReward(std::shared_ptr<const records::Cult> cult) : _cult(std::move(cult)) {}
    bool isKnown() const { return true; }

    std::string name() const override { return getText("reward.avatar"); }
    std::string takenText() const override { return getText("reward_taken.avatar"); }
    ViewPtr createItemView() const override {
        return create<CommonItemView>(textureOfLink(_cult->small_icon()), 0, [cultId = _cult->cult_id()] {
            ScreenManager::getInstance().openScreenByName(
                ScreenNames::AVATAR_INFO, std::make_shared<navigation::AvatarInfoScreenParams>(cultId));
        });
    }
    bool hasCard() const override { return false; }

private:
    std::shared_ptr<const records::Cult> _cult;
};

class ContentLockReward final : public RewardEntry {
public:
    explicit ContentLockReward(std::shared_ptr<const records::ContentLock> lock) : _lock(std::move(lock)) {}
    bool isKnown() const { return true; }

    std::string name() const override { return _lock->title(); }
    std::string takenText() const override { return getText("reward_taken.content_unlock"); }
    ViewPtr createItemView() const override {
        return create<CommonItemView>(textureOf("content_lock_icon.medium"), 0,
            [id = int(_lock->content_id())] { IPlayerWindows::getInstance().showLockedContent(id); });
    }
    bool hasCard() const override { return false; }

private:
    std::shared_ptr<const records::ContentLock> _lock;
};

template <class Entry, class Data, class... More>
void add(RewardEntry::List& entries, const std::vector<Data>& found, More... more) {
    for (const auto& each : found)
        if (const auto entry = std::make_shared<const Entry>(each, more...); entry->isKnown())
            entries.push_back(entry);
}

template <class Entry>
void addSum(RewardEntry::List& entries, const data::RewardList& rewards, int kind) {
    add<Entry>(entries, std::vector{RewardsUtils::getSumOfFirstParamForReward(rewards, kind)});
}

/// Kind by kind, in the order in which they are shown.
RewardEntry::List readAll(const data::RewardList& rewards, const RewardEntry::List& items) {
    RewardEntry::List entries;
    add<SkinReward>(entries, RewardsUtils::getSkins(rewards));
    add<IntervalReward>(entries, RewardsUtils::getIntervalRewards(rewards));
    addSum<RatingReward>(entries, rewards, Kind::GIVE_RATING_POINTS);
    addSum<SlotTicketsReward>(entries, rewards, Kind::GIVE_SLOT_MACHINE_TICKETS);
    add<ResourceReward>(entries, RewardsUtils::getResources(rewards));
    entries.insert(entries.end(), items.begin(), items.end());
    add<AvatarReward>(entries, RewardsUtils::getAvatars(rewards));
    add<ContentLockReward>(entries, RewardsUtils::getContentLocks(rewards));
    return entries;
}

} // namespace

RewardEntry::List RewardEntry::read(const data::RewardList& rewards) {
    List items;
    add<ItemReward>(items, RewardsUtils::getItems(rewards));
    return readAll(rewards, items);
}

RewardEntry::List RewardEntry::readCards(const data::RewardList& rewards, std::map<int, int>* quantities) {
    List items;
    add<ItemQuantityReward>(items, RewardsUtils::getItemQuantities(rewards), quantities);
    List entries = readAll(rewards, items);
    std::erase_if(entries, [](const auto& entry) { return !entry->hasCard(); });
    return entries;
}

} // namespace game::ui
