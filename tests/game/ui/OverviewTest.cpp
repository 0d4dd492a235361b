#include "game/data/ItemsUtils.h"
#include "game/ui/RecordImage.h"
#include "game/ui/cards/CardsFactory.h"
#include "game/ui/cards/UpgradableSpellCard.h"
#include "game/ui/header/HeaderCountersFactory.h"
#include "game/ui/header/HeaderData.h"
#include "game/ui/resources/PriceView.h"
#include "game/ui/rewards/ChestInfo.h"
#include "game/ui/rewards/RewardItemViewsProvider.h"
#include "game/ui/rewards/RewardSlot.h"
#include "game/ui/tooltips/ConsumableTooltip.h"
#include "game/ui/tooltips/ExperienceTooltip.h"
#include "game/ui/tooltips/ItemTooltip.h"
#include "game/ui/tooltips/RatingTooltip.h"
#include "game/ui/tooltips/RuneTooltip.h"
#include "game/ui/tooltips/SkillTooltip.h"
#include "game/ui/tooltips/SlotTicketTooltip.h"
#include "game/ui/tooltips/TextTooltip.h"
#include "proto/common.pb.h"
#include "proto/dictionary/items.pb.h"
#include "tests/game/ui/ContentFixture.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

using namespace game::ui;
using game::data::ItemsUtils;
using game::dictionary::DictionariesManager;
using proto::common::Reward;
using Kind = proto::common::reward::Id;
using toolkit::HorizontalGroup;
using toolkit::VerticalGroup;

namespace {

/// Pages with all that shows what can be won, for the eye: `DUEL_PICTURES=/tmp ./test game_ui 'OverviewTest.*'`.
class OverviewTest : public tests::ContentFixture {
protected:
    /// A page in both languages.
    void showPage(const std::string& name, const std::function<void(VerticalGroup& page)>& build) {
        for (const std::string language : {"en", "ru"}) {
            setLanguage(language);
            root->removeAllChildren(true);
            const auto ground = root->add<display::Quad>(double(WIDTH), double(HEIGHT), 0x3A3560u);
            const auto page = root->add<VerticalGroup>(16);
            page->setPosition(24, 24);
            build(*page);
            settle();
            frames(90);
            EXPECT_EQ(root->getNotReadyChildrenForLogging(), "");
            takePicture(name + "_" + language);
        }
    }
    static void addRow(VerticalGroup& page, const std::vector<CardsFactory::CardPtr>& cards, double scale) {
        const auto row = page.add<HorizontalGroup>(14);
        for (const auto& card : cards) {
            card->setScale(scale);
            row->addChild(card);
        }
    }
    static CardsFactory::ItemPtr item(int artikulId, int count, int level = 1) {
        const auto made = ItemsUtils::generateItemDataFromArtikul(artikulId);
        made->setCurrentDurab(count);
        made->artifactInfo()->set_level(level);
        return made;
    }
    static Reward reward(int kind, const std::vector<int>& params) {
        Reward made;
        made.set_reward_id(kind);
        made.mutable_params()->Add(params.begin(), params.end());
        return made;
    }
};

DictionariesManager& dic() {
    return DictionariesManager::getInstance();
}

} // namespace

TEST_F(OverviewTest, spellCards) {
    showPage("cards_spells", [&](VerticalGroup& page) {
        for (const int avatar : {1, 2, 3, 4, 5, 6}) {
            if (avatar % 2 == 1)
                page.add<HorizontalGroup>(14);
            auto& row = dynamic_cast<HorizontalGroup&>(*page.childAt(page.childCount() - 1));
            for (const int number : {1, 2, 3, 4, 5}) {
                const auto card = CardsFactory::createCardForItem(item(100 + avatar * 10 + number, number * avatar), 0);
                card->setScale(0.5);
                row.addChild(card);
            }
        }
    });
}

TEST_F(OverviewTest, cardsInAllStates) {
    showPage("cards_states", [&](VerticalGroup& page) {
        const auto card = [](int count, int level, bool hasIndicator = false) {
            const auto made = std::dynamic_pointer_cast<UpgradableSpellCard>(
                CardsFactory::createCardForItem(item(114, count, level), 0));
            made->setShowIndicator(hasIndicator);
            return made;
        };
        addRow(page, {card(0, 1), card(1, 1), card(2, 1, true), card(7, 3), card(99999, 3, true), card(12, 4)}, 0.85);
        const auto growing = card(1, 2);
        growing->setDelta(9);
        growing->showDelta();
        addRow(page,
            {growing, CardsFactory::createCardForSpell(dic().getSpell(16)), CardsFactory::createCardForSpell(nullptr),
                card(5, 2)},
            0.85);
    });
}

TEST_F(OverviewTest, otherCards) {
    showPage("cards_others", [&](VerticalGroup& page) {
        addRow(page,
            {CardsFactory::createCardForResource(1, 1), CardsFactory::createCardForResource(2, 99999),
                CardsFactory::createCardForResource(7, 1500), CardsFactory::createCardForResource(9, 0),
                CardsFactory::createCardForResource(10, 12), CardsFactory::createCardForResource(4711, 5),
                CardsFactory::createCardForSlotTickets(1), CardsFactory::createCardForSlotTickets(25)},
            0.62);
        addRow(page,
            {CardsFactory::createCardForItem(item(201, 3), 3), CardsFactory::createCardForItem(item(204, 99), 1234),
                CardsFactory::createCardForItem(item(301, 1), 1), CardsFactory::createCardForItem(item(306, 1), 0),
                CardsFactory::createCardForItem(item(401, 2), 2), CardsFactory::createCardForItem(item(403, 2), 1),
                CardsFactory::createCardForItem(item(502, 1), 1), CardsFactory::createCardForItem(item(505, 1), 1)},
            0.62);
        addRow(page,
            {CardsFactory::createCardForIntervalReward(46),
                CardsFactory::createCardForSkin(dic().getAvatarByCultAndGender(1, 1)),
                CardsFactory::createCardForSkin(dic().getAvatarByCultAndGender(5, 0)),
                CardsFactory::createCardForSkin(dic().getAvatarByCultAndGender(3, 1)),
                CardsFactory::createCardForSkin(dic().getAvatarByCultAndGender(6, 1)),
                CardsFactory::createCardForSkin(dic().getAvatarByCultAndGender(4, 1))},
            0.62);
    });
}

TEST_F(OverviewTest, rewardsAndPrices) {
    showPage("rewards", [&](VerticalGroup& page) {
        const std::vector<Reward> all{reward(Kind::RESOURCES, {1, 99999, 0, 1500, 0, 0, 12, 0, 0, 7}),
            reward(Kind::GIVE_AVATAR_SKIN, {1, 1}), reward(Kind::INTERVAL_REWARD, {46, 90000}),
            reward(Kind::GIVE_RATING_POINTS, {25}), reward(Kind::GIVE_SLOT_MACHINE_TICKETS, {3}),
            reward(Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED, {201, 12}),
            reward(Kind::GIVE_ARTIKUL_UNBOUNDED, {111, 301, 401, 503}), reward(Kind::IMAGE_AND_ALL_ITEMS, {2}),
            reward(Kind::UNLOCK_CONTENT, {25})};
        const auto row = page.add<HorizontalGroup>(10);
        row->setScale(0.8);
        RewardItemViewsProvider views(all);
        while (views.length() > 0)
            row->add<RewardSlot>(views.createNextView());

        game::core::ResourcesData price(std::vector{0, 5, 0, 100});
        const auto prices = page.add<HorizontalGroup>(60, toolkit::VerticalAlign::CENTER);
        for (const auto& each : {PriceData{price}, PriceData{}, PriceData{.storePrice = "4,99 €"}})
            prices->add<PriceView>(BitmapTextFormats::MEDIUM_50_GRADIENT, PriceView::Icon::MEDIUM)->setPrice(each);
        price.isReward = true;
        prices->add<ResourcesView>(BitmapTextFormats::MEDIUM_38_WHITE_LEFT)->setResources(price);

        const auto chests = page.add<HorizontalGroup>(20);
        chests->add<ChestInfo>(item(503, 1));
        chests->add<ChestInfo>(item(505, 1));

        const auto pictures = page.add<HorizontalGroup>(0);
        for (const int artikulId : {501, 502, 503, 504, 505})
            for (const bool isOpen : {false, true}) {
                const auto box = pictures->add<toolkit::SimpleGroup>();
                box->setSize(165, 190);
                const auto& container = item(artikulId, 1)->artikulDic()->container();
                box->add<RecordImage>(isOpen ? container.open_container_pic() : container.close_container_pic(), 165)
                    ->center();
            }

        const auto counters = page.add<HorizontalGroup>(40);
        for (const auto type : {HeaderCounterTypes::RATING, HeaderCounterTypes::COINS, HeaderCounterTypes::ONYXES})
            counters->addChild(createHeaderCounter(type));
    });
}

TEST_F(OverviewTest, tooltips) {
    const auto show = [](display::Container& place, const std::shared_ptr<BaseTooltip>& tooltip, const std::any& data) {
        tooltip->setData(data);
        tooltip->updateSize();
        place.addChild(tooltip);
    };
    showPage("tooltips", [&](VerticalGroup& page) {
        page.setScale(0.78);
        const auto columns = page.add<HorizontalGroup>(40);
        const auto left = columns->add<VerticalGroup>(36);
        show(*left, platform::create<ResourceTooltip>(), 2);
        show(*left, platform::create<ResourceTooltip>(), std::string("nothing"));
        show(*left, platform::create<ExperienceTooltip>(),
            ExperienceTooltipData{.minValueForNextLevel = 1500, .currentValue = 1200});
        show(*left, platform::create<RatingTooltip>(), {});
        const auto right = columns->add<VerticalGroup>(36);
        show(*right, platform::create<ItemTooltip>(), item(306, 1));
        show(*right, platform::create<ConsumableTooltip>(), item(401, 1));
        const auto rune = item(302, 1, 3);
        rune->artifactInfo()->add_spells(82);
        for (const int skill : {0, 0, 0, 2, 12, 0, 125, 0})
            rune->artifactInfo()->add_user_absolute_modifiers(skill);
        show(*right, platform::create<RuneTooltip>(), rune);
        const auto last = columns->add<VerticalGroup>(36);
        show(*last, platform::create<SpellTooltip>(), SpellTooltipData{12, 2});
        show(*last, platform::create<SpellTooltip>(), SpellTooltipData{82, 1});
        show(*last, platform::create<SkillTooltip>(), SkillTooltipData{dic().getUserSkill(5), -3});
        show(*last, platform::create<SlotTicketTooltip>(), {});
        show(*last, platform::create<TextTooltip>(),
            std::string("A few words, and when there are more, they go on below"));
    });
}
