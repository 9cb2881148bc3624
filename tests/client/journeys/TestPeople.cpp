#include <algorithm>
#include <array>
#include <cstdlib>
#include <nlohmann/json.hpp>

#include "client/saves/SavefileHelper.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/journeys/Person.hpp"

namespace {

using namespace Gushmere;

// Plays a campaign by a script and returns its state at every moment at which a player could be in town.
std::vector<Base::Bytes> CollectTownStates(Life& life, const Campaign::CampaignPtr& definition) {
    Campaign::ScriptedCampaignOptions options;
    options.Seed = life.Any(1000);
    options.Bids = life.Once(2);
    const int luck = life.Any(16000) - 5000;
    options.Profits = {9000};
    for (int year = 2; year < 40; ++year) options.Profits.push_back(luck + life.Any(6000));
    // Makes the player so rich that no rival can compete.
    if (life.Once(3)) options.Profits = {60000}, options.Bids = true;
    if (definition->Name.starts_with("vantrel")) options.StockAuction = Campaign::StockAuctionKind::Vantrel;
    options.Depths = {3000};
    options.FindsTreasures = true;
    std::vector<Base::Bytes> moments;
    options.BetweenSteps = [&](const Campaign::CampaignData& data) {
        Base::BinaryWriter bytes;
        Write(bytes, data);
        moments.push_back(bytes.Take());
    };
    Campaign::PlayScripted(*Client::CampaignManager::CreateCampaign(definition, 1, "").Campaign, options);
    return moments;
}

// Sometimes gives the player diamonds, or one of each artefact. With all artefacts, the bonus island may count as
// played.
void Collect(Life& life, Campaign::CampaignData& data) {
    const int area = data.GetCurrentAreaIndex();
    const bool hasDiamonds = area > 0 && data.Campaign->Areas[static_cast<size_t>(area)].AvgDiamonds > Fix32::Zero();
    if (hasDiamonds) data.ActivePlayer().Diamonds += life.Any(4);
    if (data.Occasion < 3 || life.Once(2)) return;
    for (const auto& one : data.Campaign->Artifacts) data.ActivePlayer().Artifacts[one.Name] = 1;
    data.BonusIslandPlayed |= life.Once(2) && data.Campaign->BonusIslandInput;
}

void BuyRandomUpgrades(Life& life, Campaign::CampaignData& data) {
    auto& player = data.ActivePlayer();
    for (int i = life.Any(2 + data.Occasion); i > 0; --i) {
        const auto sold = data.GetAvailableUpgrades(player);
        if (sold.empty()) return;
        player.OwnedUpgrades.push_back(sold[static_cast<size_t>(life.Any(static_cast<int>(sold.size())))]->Name);
    }
}

Client::CampaignSave StartAtRandomState(Life& life, const Campaign::CampaignPtr& definition,
                                        const std::vector<Base::Bytes>& moments) {
    const int count = static_cast<int>(moments.size());
    // Often chooses a state near the end of the campaign, where more happens.
    const int moment = life.Once(3) ? std::max(0, count - 1 - life.Any(8)) : life.Any(count);
    Client::CampaignSave save;
    Base::BinaryReader reader(moments[static_cast<size_t>(moment)]);
    save.CampaignData = Campaign::ReadCampaignData(reader);
    Campaign::BindDefinition(*save.CampaignData, definition);
    save.Definition = Campaign::PackDefinition(*definition);
    Collect(life, *save.CampaignData);
    BuyRandomUpgrades(life, *save.CampaignData);
    return save;
}

// Prepares the saves of a simulated person. Most people have already played some years of a campaign; the others start
// from the beginning. For those who prefer single lands, all lands, challenges and harder campaigns are unlocked.
void Prepare(Life& life, const std::string& kind) {
    if (kind == "online") return life.MeetFriend();
    const bool wantsGames = kind == "games";
    if (!wantsGames && life.Once(kind == "gushmere" ? 2 : 3)) return;
    Person person(life, kind);
    const std::string name = wantsGames ? "gushmere" : kind;
    const auto definition = person.Campaigns.FindCampaign(name + (life.Once(4) ? "_expert" : ""));
    auto save = StartAtRandomState(life, definition, CollectTownStates(life, definition));
    auto& saves = *Client::SavefileHelper::Instance();
    auto& reached = saves.Progress();
    reached.HighestGushmereArea = 3;
    if (wantsGames) {
        reached.HighestVantrelArea = reached.HighestUndergroundArea = 4;
        reached.HasWonGushmere = reached.HasWonVantrel = reached.HasWonUnderground = true;
    }
    REQUIRE(saves.SaveProgress());
    REQUIRE(saves.SaveCampaign(save, name));
    const auto& data = *save.CampaignData;
    life.Note("begins in year " + std::to_string(data.Occasion) + " of " + definition->Name + ", with " +
              std::to_string(data.Tenants.front().Stocks) + " % of the town");
}

}  // namespace

// Environment variables: PEOPLE=1000 sets the number of people and PERSON=7 the first seed. TELL=1 prints everything
// they do, and LOOK=FOLDER saves a picture of the screen where somebody got stuck.
TEST_CASE("people") {
    constexpr std::array Kinds{"gushmere", "vantrel", "underground", "online", "games"};
    const unsigned first = ReadSeed(1, "PERSON"), end = first + ReadNumber("PEOPLE", 5);
    const int most = static_cast<int>(ReadNumber("DEEDS", 900));
    for (unsigned seed = first; seed < end; ++seed) {
        Life life(seed);
        const std::string kind = Kinds[seed % Kinds.size()];
        try {
            Prepare(life, kind);
            while (life.Deeds < most && Person(life, kind).PerformActions(50 + life.Any(400))) continue;
        } catch (const Person::Stuck&) {  // Person has already recorded this as a fault
        }
        MESSAGE("person " << seed << ", " << kind << ": " << life.Levels << " levels, " << life.Evenings
                          << " evenings, " << life.Deeds << " deeds, back at work after " << life.MostPressed
                          << " presses at most");
        for (const auto& [what, story] : life.Faults) FAIL_CHECK("person " << seed << ": " << what << "\n" << story);
    }
}

// Visits many more towns than the tests with simulated players do.
TEST_CASE("no town sells anything useless or harmful") {
    const TownGame game;
    Life life(ReadSeed(1, "PERSON"));
    for (const char* name : {"gushmere", "vantrel", "underground", "gushmere_expert", "underground_expert"}) {
        const auto definition = game.Campaigns.FindCampaign(name);
        const auto moments = CollectTownStates(life, definition);
        for (unsigned i = ReadNumber("TOWNS", 40); i > 0; --i) {
            auto save = StartAtRandomState(life, definition, moments);
            INFO(definition->Name << ", year " << save.CampaignData->Occasion);
            CHECK(Bargain().Look(Client::OwnTown(*save.CampaignData, save)) == "");
        }
    }
}
