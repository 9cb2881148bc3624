#include <nlohmann/json.hpp>
#include <random>

#include "client/campaign/SupportedCampaigns.hpp"
#include "client/foundation/content/Rules.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/level/PlayableRules.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

using Json = nlohmann::json;

std::shared_ptr<Campaign::Campaign> Read(const Json& text) {
    auto read = std::make_shared<Campaign::Campaign>(Campaign::ReadCampaign(text.dump()));
    Campaign::LoadCampaignRules(*read, GetRuleText);
    RequireSupportedCampaign(*read);
    return read;
}

// Changes or removes a random value of the JSON document. Returns the path of that value.
std::string Damage(Json& text, std::mt19937& random) {
    Json* at = &text;
    std::string place;
    while (at->is_structured() && !at->empty()) {
        const auto next = std::next(at->begin(), static_cast<std::ptrdiff_t>(random() % at->size()));
        place += "/" + (at->is_object() ? next.key() : std::to_string(next - at->begin()));
        if (at->is_array() && random() % 4 == 0) {
            at->erase(next);
            return place + " is left out";
        }
        at = &*next;
    }
    const Json others[] = {"nobody", "", 0, -1, 1'000'000'000, Json::array()};
    *at = others[random() % std::size(others)];
    return place + " = " + at->dump();
}

}  // namespace

TEST_CASE("A campaign whose town can't be shown is refused with the reason") {
    TownGame game;
    const Json sound = Json::parse(GetRuleText("Configs/campaign/gushmere"));
    const auto explain = [&](const char* place, const Json& value) -> std::string {
        Json text = sound;
        text[Json::json_pointer(place)] = value;
        try {
            Read(text);
        } catch (const UnplayableRules& error) {
            return error.Faults;
        }
        return "";
    };
    CHECK(explain("/Name", "other") == "");
    CHECK(explain("/Buildings/0/Name", "castle") ==
          "no town has a building called castle, the town lacks its townhall");
    CHECK(explain("/Buildings/0/Guy", "nobody") == "there is no character nobody");
    CHECK(explain("/PossibleTenants", Json::array({sound["PossibleTenants"][0]})) == "there are too few tenants");
}

TEST_CASE("A damaged campaign is refused, or its town opens") {
    std::mt19937 random(ReadSeed(1));
    for (int round = 0; round < 24; ++round) {
        const std::string name = std::vector{"gushmere", "vantrel", "underground"}[random() % 3];
        TownGame game(name);
        Json text = Json::parse(GetRuleText("Configs/campaign/" + name));
        std::string damage = name;
        for (int i = 0; i < 3; ++i) damage += ", " + Damage(text, random);
        CAPTURE(damage);
        try {
            game.Campaigns.StartCampaign(Read(text), 77, "");
            while (game.Data().Occasion < 1 + round % 6) game.Data().NextOccasion();
        } catch (const std::exception&) {
            continue;
        }
        game.Scenes.Reset({GameType::Campaign});
        game.Scenes.HandOver.Town.HasPlayed = true;
        game.OpenTown();
        game.Hand.Wait(5);
        CHECK(game.App.FindScene("town"));
    }
}
