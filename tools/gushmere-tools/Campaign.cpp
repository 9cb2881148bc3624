/*
 * Plays a campaign by script and prints what happened as JSON. ReadDefinition loads the campaign
 * together with the rule texts it names, ReadOptions turns the arguments into settings for the
 * scripted player, and Campaign passes both to PlayScripted. Wrong arguments end in a UsageError
 * before anything is played.
 */
#include <filesystem>
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>

#include "base/ParseNumber.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "tools/campaign-player/CampaignPlayer.hpp"
#include "tools/gushmere-tools/Tool.hpp"

namespace Gushmere::Tools {
namespace {

using Gushmere::Campaign::ScriptedCampaignOptions;
using Gushmere::Campaign::StockAuctionKind;

// The test asks whether there is a number at all, so 0 is accepted. The error names the option, as
// several of them share this function.
int64_t Whole(const std::string& text, const std::string& option) {
    if (const auto number = Base::ParseNumber<int64_t>(text)) return *number;
    throw UsageError(option + " wants whole numbers, not '" + text + "'");
}

// Splits at commas and skips empty pieces: "3,,5," gives 3 and 5, and an empty text gives an empty
// list.
std::vector<int> ReadIntegers(const std::string& text, const std::string& option) {
    std::vector<int> numbers;
    for (size_t start = 0; start < text.size();) {
        // After the last comma, find returns npos; the smaller value turns that into the end of
        // the text, which also ends the loop.
        const size_t end = std::min(text.find(',', start), text.size());
        if (end > start) numbers.push_back(static_cast<int>(Whole(text.substr(start, end - start), option)));
        start = end + 1;
    }
    return numbers;
}

// Options that are not given keep the default in ScriptedCampaignOptions, except for those set
// here without a condition.
ScriptedCampaignOptions ReadOptions(const Arguments& arguments, const Gushmere::Campaign::Campaign& campaign) {
    ScriptedCampaignOptions options;
    const auto list = [&](const char* name, std::vector<int>& target) {
        if (const auto text = arguments.Text(name)) target = ReadIntegers(*text, name);
    };
    if (const auto text = arguments.Text("--seed")) options.Seed = Whole(*text, "--seed");
    if (const auto number = arguments.Number("--occasions")) options.Occasions = *number;
    list("--human-profits", options.Profits);
    list("--human-depths", options.Depths);
    list("--trim", options.Trim);
    options.Character = arguments.Text("--human").value_or("");
    const std::string policy = arguments.Text("--policy").value_or("pass");
    if (policy != "pass" && policy != "bid") throw UsageError("--policy is pass or bid");
    options.Bids = policy == "bid";
    const std::map<std::string, StockAuctionKind> auctions{{"clock", StockAuctionKind::Clock},
                                                           {"sealed", StockAuctionKind::Sealed},
                                                           {"vantrel", StockAuctionKind::Vantrel}};
    // The campaign itself decides first, and --stock-auction overrides it.
    options.StockAuction = Gushmere::Campaign::FindStockExchange(campaign);
    if (const auto auction = arguments.Text("--stock-auction")) {
        if (!auctions.contains(*auction)) throw UsageError("--stock-auction is clock, sealed or vantrel");
        options.StockAuction = auctions.at(*auction);
    }
    return options;
}

}  // namespace

Gushmere::Campaign::Campaign ReadDefinition(const std::string& path) {
    std::filesystem::path file = path;
    // The ending may be left out: "first" is tried as it stands and then becomes "first.json".
    if (!std::filesystem::exists(file)) file += ".json";
    // Made absolute first, since a bare file name has no parent folders to climb. For
    // /data/campaigns/first.json the root is /data.
    const std::filesystem::path root = std::filesystem::absolute(file).parent_path().parent_path();
    auto campaign = Gushmere::Campaign::ReadCampaign(ReadFile(file.string()));
    Gushmere::Campaign::LoadCampaignRules(campaign, [&root](const std::string& rules) {
        // Cuts off as many letters as "Configs/" has without comparing them, so every rule path
        // must begin with it. "Configs/a/b" is read from a/b.json below the root.
        const std::string inside = rules.substr(std::string_view("Configs/").size());
        return ReadFile((root / (inside + ".json")).string());
    });
    return campaign;
}

int Campaign(Words words) {
    std::vector<const char*> valued(words.begin(), words.end());
    // This switch has no value, unlike the options listed below, so it is taken out before
    // Arguments pairs names with values.
    const bool finds = std::erase(valued, std::string_view("--human-finds")) > 0;
    const Arguments arguments(valued, {"--seed", "--occasions", "--human-profits", "--human-depths", "--human",
                                       "--policy", "--stock-auction", "--trim"});
    if (arguments.Count() != 1) throw UsageError("Which campaign?");
    auto campaign = ReadDefinition(arguments[0]);
    // Has to come before the campaign is moved into PlayScripted, because the options look up its
    // stock exchange.
    ScriptedCampaignOptions options = ReadOptions(arguments, campaign);
    options.FindsTreasures = finds;

    // Exists before the campaign is played, and its lines are read only afterwards.
    const Gushmere::Campaign::FailedEditLog log;
    nlohmann::ordered_json played = PlayScripted(std::move(campaign), options);
    played["log"] = log.Lines;
    std::cout << played.dump(1) << '\n';
    return 0;
}

}  // namespace Gushmere::Tools
