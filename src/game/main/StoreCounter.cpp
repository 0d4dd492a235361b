#include "game/main/StoreCounter.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/ui/windows/InfoWindow.h"
#include "platform/formats/NumberText.h"
#include "proto/dictionary/offers.pb.h"

namespace game::main {

StoreCounter::Product StoreCounter::describe(const std::string& productId) const {
    const int optionId = platform::parseInt(productId);
    const auto option = dic().getBillingOption(optionId);
    return {option ? option->title() : "", managers::BillingManager::getSocialPriceForOption(optionId) / 100.0};
}

void StoreCounter::ask(const std::string& productId, const Product& product) {
    // The store speaks for itself: the game's dictionary has no words for it.
    const bool isRussian = dic().getCurrentLangCode() == "ru";
    const auto isAnswered = std::make_shared<bool>(false);
    const auto once = [&](auto answer) {
        return platform::Callback<void()>(this, [isAnswered, answer] {
            if (!std::exchange(*isAnswered, true))
                answer();
        });
    };
    const auto window = platform::create<ui::InfoWindow>();
    window->setTitle(product.title);
    window->addContentText(platform::currencyText(product.dollars, "USD"));
    window->addButton(isRussian ? "Оплатить" : "Pay", once([this, productId] { sell(productId); }));
    window->addButton(isRussian ? "Оплата не пройдёт" : "Let it fail", once([this] { refuse("failed"); }));
    window->closeHandler = once([this] { refuse("cancelled"); });
    window->addBackButton();
    window->open();
}

} // namespace game::main
