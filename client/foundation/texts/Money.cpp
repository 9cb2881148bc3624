#include "client/foundation/texts/Money.hpp"

#include <cmath>

#include "client/foundation/texts/Localization.hpp"

namespace Gushmere::Client {

// Writes an absolute value with separators, preceded by its sign and the currency.
static std::string Write(double magnitude, bool isNegative, std::string_view currency, int decimals = 0) {
    std::string text = isNegative ? "-" : "";
    text += currency;
    return text + Base::FormatNumber(magnitude, {.Decimals = decimals});
}

std::string FormatMoney(double value, bool displayDecimals) {
    // The tolerance for rounding errors: an amount just below a whole cent is treated as that cent. For example, the
    // fixed-point number 0.8 is really 0.79999.
    constexpr double Hair = 0.01;
    const double rounded = displayDecimals ? std::floor(value * 100 + Hair) / 100 : std::floor(value);
    return Write(std::abs(rounded), rounded < 0, CURRENCY_SIGN, displayDecimals ? 2 : 0);
}

std::string FormatPrice(double value) { return Write(std::ceil(std::abs(value)), value < 0, CURRENCY_SIGN); }

std::string FormatAmount(double value) { return Write(std::ceil(std::abs(value)), value < 0, {}); }

std::string FormatAmount(int64_t value) { return Base::FormatNumber(value); }

std::string FormatDigits(double value) { return Base::FormatNumber(std::floor(value), Base::NumberForm{.Group = {}}); }

std::string FormatDepth(double metres) {
    return Localization::GetString("depth_display", {"depth", FormatDigits(metres)});
}

}  // namespace Gushmere::Client
