#pragma once
#include <string>
#include <vector>

#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows an amount of money like a mechanical counter, with one character in each field, and animates its changes. The
// template "widgets/money_counter" contains it.
class MoneyCounterDisplay : public Engine::Component {
public:
    static constexpr const char *MAX_BALANCE = "9", *NO_BALANCE = "0";

    GUSHMERE_MEMBERS((int, fieldCount, 7))

    // Counts towards the value, or shows it at once if `immediate` is set.
    void DisplayValue(float value, bool immediate);
    // Writes a value into the fields: the currency sign into the first one, the digits into the last ones. If there
    // aren't enough fields, all of them show a 9.
    void SetFields(float value);
    void ClearFields();
    std::string GetText() const;  // returns the characters of all fields, such as "¥1234"

    void Created() override;
    void Update() override;

private:
    std::vector<Engine::Handle<Engine::Label>> displayFields;
    float targetMoney = 0, displayedMoney = 0;
};

}  // namespace Gushmere::Client
