#pragma once
#include <algorithm>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>

#include "core/campaign/CampaignData.hpp"
#include "core/records/Json.hpp"

// What somebody buys in town may help him little, but never makes his land dearer or his people slower.
class Bargain {
public:
    // Between two looks; answers what got worse meanwhile, or nothing.
    std::string Look(const Gushmere::Campaign::CampaignData& data) {
        const auto& player = data.Tenants.front();
        const size_t bought = player.OwnedUpgrades.size() + player.PurchasedSaloonOfferIDs.size();
        if (rules && year == data.Occasion && bought == count) return "";
        const auto before = rules;
        const bool hasBought = before && year == data.Occasion && bought > count;
        rules = nlohmann::json::parse(ToJson(data.CreateLevelConfig(player)));
        year = data.Occasion;
        count = bought;
        return hasBought ? FindWorse(*before, *rules) : "";
    }

private:
    static std::string FindWorse(const nlohmann::json& before, const nlohmann::json& after) {
        for (const auto& [name, was] : before.items()) {
            const auto& is = after.at(name);
            if (was == is || name.starts_with("Company")) continue;
            const bool isPrice = name.ends_with("Price"), isSpeed = name.ends_with("Speed");
            if (!isPrice && !isSpeed) continue;
            const bool isWorse = was.is_array() ? HasWorse(was, is, isPrice) : IsWorse(was, is, isPrice);
            if (isWorse) return name + ": " + was.dump() + ", now " + is.dump();
        }
        return "";
    }
    static bool HasWorse(const nlohmann::json& was, const nlohmann::json& is, bool isPrice) {
        for (size_t i = 0; i < std::min(was.size(), is.size()); ++i) {
            if (IsWorse(was[i], is[i], isPrice)) return true;
        }
        return false;
    }
    // What cost 0 wasn't to be had.
    static bool IsWorse(const nlohmann::json& was, const nlohmann::json& is, bool isPrice) {
        if (!was.is_number() || !is.is_number() || was == 0) return false;
        return isPrice ? is > was : is < was;
    }

    std::optional<nlohmann::json> rules;
    int year = 0;
    size_t count = 0;
};
