#pragma once

#include "game/core/Waiting.h"
#include "game/data/RewardList.h"
#include "game/screens/BaseScreen.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace proto::main::dictionaryData {
class BillingOption;
}

namespace game::screens {

/// One offer before it is bought: how it looks, all that it gives, what it costs.
class BaseOptionInfoScreen : public BaseScreen {
public:
    void prepareForShow() override;

protected:
    BaseOptionInfoScreen();
    void destroy() override;
    void completeShow() override;

    using BillingOption = proto::main::dictionaryData::BillingOption;
    struct Offer {
        std::shared_ptr<const BillingOption> option;
        ui::PriceData price;
        std::string descriptionKey;
        /// Null: it has none.
        std::shared_ptr<toolkit::SmartDisplayObjectContainer> view;
        double viewScale = 1;
        bool comesByItself = false;
    };
    void showOffer(Offer offer);
    /// Sells nothing more and closes. Who is just buying waits here for the answer.
    void closeOffer();
    /// Below the title; hidden while it says nothing.
    const std::shared_ptr<ui::GameTextField>& timerText() const { return _timerText; }

private:
    void addView(toolkit::Group& row);
    void addContents(toolkit::Group& row);
    void addBottom(toolkit::Group& column);
    void requestRewards();
    void showRewards(const data::RewardList& rewards);
    void buy();
    void close() override;

    Offer _offer;
    bool _isPrepared = false;
    std::shared_ptr<ui::GameTextField> _timerText;
    std::shared_ptr<ui::GameTextField> _rewardsTitle;
    std::shared_ptr<toolkit::HorizontalGroup> _rewardsRow;
    std::shared_ptr<ui::GreenPriceButton> _buyButton;
    core::Waiting _waiting;
};

} // namespace game::screens
