#pragma once

#include <string>
#include <string_view>

namespace platform {

/// The shortest decimal text that reads back to the same number; whole ones without a point: "0", "0.27", "1000".
std::string shortestText(double value);
/// "1.50": so many decimals, a point, no grouping.
std::string fixedText(double value, int decimals);
/// "1,234.50 USD": grouped and pointed as the device's language does, with the code of the currency.
std::string currencyText(double amount, std::string_view isoCode);

/// A whole number at the beginning, "0x" for hexadecimal; otherwise the fallback.
int parseInt(std::string_view text, int fallback = 0);
/// A decimal number at the beginning, perhaps with an exponent; otherwise the fallback.
double parseNumber(std::string_view text, double fallback = 0);

} // namespace platform
