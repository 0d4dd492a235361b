#pragma once

#include "game/core/ResourcesData.h"
#include "game/ui/resources/ResourcesView.h"

#include <string>

namespace game::ui {

/// What something costs: resources, or money in the platform's store. Nothing at all: it is free.
struct PriceData {
    core::ResourcesData resources{};
    std::string storePrice{}; ///< As the store writes it.
    int storeOptionId = 0;    ///< Of the offer that costs it: the store may tell the price later.

    bool isFree() const { return resources.isZero() && storePrice.empty(); }
};

/// Of an offer in the platform's store, which may not have told it yet: then it is "?".
PriceData storePriceOf(int optionId);

/// A price, whatever is paid with.
class PriceView : public toolkit::HorizontalGroup {
public:
    using Icon = ResourcesView::Icon;

    void setPrice(const PriceData& price);

protected:
    explicit PriceView(const TextFormat& format, Icon icon = Icon::SMALL)
        : HorizontalGroup(10, toolkit::VerticalAlign::CENTER), _format(format), _icon(icon) {}

private:
    void updateStorePrice();

    TextFormat _format;
    Icon _icon;
    int _storeOptionId = 0;
};

} // namespace game::ui
