#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "client/foundation/content/ConfigOverrides.hpp"

namespace Gushmere {
class Level;
}

namespace Gushmere::Client {

// An editor for developers' changes to the rules of single lands and deep levels. `kind` is an index into
// ConfigOverrides::TypeNames.
class OverrideEditor {
public:
    OverrideEditor(ConfigOverrides& overrides, const Level& level) : overrides(overrides), level(level) {}

    ConfigOverrides::Overrides& GetRows(size_t kind);
    // Adds the two fields that are changed most often, with their current values, unless they exist already.
    void AddUsualRows();

    struct Offer {
        std::string Name, Text;  // Text: the name, followed by the field's value if the current level has the field
        ConfigOverrideEntry Value;
    };
    // Returns the fields that match the search and aren't overridden yet, in the record's order.
    std::vector<Offer> GetOffers(size_t kind, std::string_view search);
    void Add(size_t kind, const Offer& offer) { GetRows(kind).insert_or_assign(offer.Name, offer.Value); }

private:
    ConfigOverrides& overrides;
    const Level& level;
};

}  // namespace Gushmere::Client
