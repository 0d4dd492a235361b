#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/user/UserScreen.h"
#include "game/ui/cards/CardInfoWindow.h"
#include "game/ui/text/GameTextField.h"
#include "game/ui/tooltips/ItemTooltip.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/main/ClientTest.h"
#include "tests/game/main/FindViews.h"
#include "toolkit/tooltip/TooltipOrganizer.h"

using game::navigation::ScreenManager;
using game::navigation::ScreenNames;

namespace {

/// A player whose server says more of each thing than ours does.
class LongTextsTest : public tests::ClientTest {
protected:
    static constexpr int POTION = 201;

    /// In the language of now, for all that is opened from then on.
    void describeAll(const std::string& description) {
        words = description;
        const auto longer = std::make_shared<proto::Dictionary>(*game::dic().dictionary());
        const auto describe = [&](auto& table) {
            auto records = table.all();
            for (auto& record : records) {
                const auto copy = std::make_shared<std::remove_cvref_t<decltype(*record)>>(*record);
                copy->set_description(words);
                record = copy;
            }
            table = {table.keys(), std::move(records)};
        };
        describe(longer->itemArtikuls);
        describe(longer->medals);
        game::dic().setDictionary(longer, game::dic().getCurrentLangCode());
    }
    void look(const std::string& name) {
        pause();
        takePicture("long_" + name);
        const auto& stage = display->stage();
        int found = 0;
        for (const auto* text : tests::findViews<game::ui::GameTextField>(stage)) {
            if (!text->text().starts_with(words))
                continue;
            const auto place = text->bounds(&stage), holder = text->parent()->bounds(&stage);
            EXPECT_TRUE(place.y > holder.y - 1 && place.bottom() < holder.bottom() + 1) << name << " has no room";
            ++found;
        }
        EXPECT_GT(found, 0) << name;
    }

    std::string words;
};

} // namespace

TEST_F(LongTextsTest, haveRoom) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    sandbox::game::Ledger(*server, *server->findPlayer(game::managers::UserManager::getInstance().userId()))
        .giveItem(POTION, 3);
    pause();
    for (const auto& [language, description] :
        {std::pair("en",
             "Heals at once a fifth of what was lost in this duel, and again as much whenever three stones of the same "
             "kind burst in the two turns that follow; not together with other potions of the belt"),
            {"ru", "Сразу возвращает пятую часть потерянного в этом поединке здоровья, и ещё столько же, "
                   "когда в следующие два хода взрываются три одинаковых камня; "
                   "не действует вместе с другими зельями на поясе"}}) {
        game::dic().chooseLocale(language);
        pause();
        describeAll(description);
        const std::string suffix = std::string("_") + language;
        auto& screens = ScreenManager::getInstance();
        screens.openScreenByName(ScreenNames::MEDALS);
        look("medals" + suffix);
        screens.openScreenByName(ScreenNames::USER, std::make_shared<game::screens::UserScreenParams>("consumables"));
        look("potions" + suffix);
        const auto potion = game::data::ItemsUtils::generateItemDataFromArtikul(POTION);
        screens.openScreenByName(
            ScreenNames::BUY_ITEM, std::make_shared<game::navigation::BuyItemScreenParams>(potion));
        look("shop" + suffix);
        game::ui::createItemInfoWindow(potion)->open();
        look("window" + suffix);
        closeWindows();
        toolkit::TooltipOrganizer::showForeignTooltip(
            {.factory = [] { return platform::create<game::ui::ItemTooltip>(); }, .data = potion}, {1600, 900, 50, 50});
        look("tooltip" + suffix);
        toolkit::TooltipOrganizer::hideCurrentTooltip();
        ASSERT_TRUE(goHome());
    }
}
