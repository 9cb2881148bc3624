#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "client/foundation/texts/ConfigOverrides.hpp"

namespace Gushmere {
class Level;
}

namespace Gushmere::Client {

// Changes the rules of single lands in the deep, field by field. A kind is a place in ConfigOverrides::TypeNames.
class OverrideEditor {
public:
    OverrideEditor(ConfigOverrides& overrides, const Level& level) : overrides(overrides), level(level) {}

    ConfigOverrides::Overrides& GetRows(size_t kind);
    // Two that one nearly always wants, as they are now, where there is none yet.
    void AddUsualRows();

    struct Offer {
        std::string Name, Text;  // Text: with the value in this level, if it was made by such a record
        ConfigOverrideEntry Value;
    };
    // What isn't overridden yet and has this in its name, in the record's order.
    std::vector<Offer> GetOffers(size_t kind, std::string_view search);
    void Add(size_t kind, const Offer& offer) { GetRows(kind).insert_or_assign(offer.Name, offer.Value); }

private:
    ConfigOverrides& overrides;
    const Level& level;
};

}  // namespace Gushmere::Client
