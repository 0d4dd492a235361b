#pragma once

namespace game::data {

/// Where offers stand: the `type_id` of a payment option.
struct PaymentOptionsConsts {
    static constexpr int TYPE_SHOP = 1;
    static constexpr int TYPE_BANK_RUBIES = 2;
    static constexpr int TYPE_PERSONAL = 3;
    static constexpr int TYPE_PERSONAL_PICTURE = 4;
    static constexpr int TYPE_MESSAGE = 5;
    static constexpr int TYPE_HEADER = 6;
    static constexpr int TYPE_BANK_CHESTS = 7;
    static constexpr int TYPE_BANK_MISC = 8;
};

} // namespace game::data
