/*
 * Plays a campaign without a user interface, with simple fixed rules making the human's choices,
 * and returns everything that happened as JSON. RecordedSeat overrides the steps of CampaignSeat,
 * such as buying land, buying shares, shopping and playing a level, and each step writes its part
 * into the shared record of the current year. Play collects these yearly records until the
 * requested number is reached or the campaign ends. Seeds for rivals are derived from the
 * campaign's seed and results come from lists in the options, so equal options describe equal
 * runs. RecordedCampaign builds such a run from a short name and adds the failed rule edits that
 * were logged.
 */
#include "core/campaign/ScriptedCampaign.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>

#include "base/Log.hpp"
#include "core/campaign/CampaignSeat.hpp"
#include "core/campaign/HigherLower.hpp"
#include "core/campaign/LandAuction.hpp"
#include "core/campaign/StockAuction.hpp"
#include "core/campaign/StockAuctionVantrel.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere::Campaign {
namespace {

using Json = nlohmann::ordered_json;
namespace Vantrel = Gushmere::Campaign::StockAuctionVantrel;

// ---- Snapshots of records, with raw fixed-point numbers and null for absent values

template <class T>
Json Show(const T& value) {
    // Raw values keep the record exact, so that even the smallest difference between two runs
    // shows up.
    if constexpr (std::is_same_v<T, Fix32> || std::is_same_v<T, Fix64>) {
        return value.m_rawValue;
    } else if constexpr (std::is_same_v<T, GamePosition>) {
        return {value.I.m_rawValue, value.J.m_rawValue};
    } else if constexpr (std::is_same_v<T, std::string>) {
        return value.empty() ? Json() : Json(value);
    } else if constexpr (std::is_same_v<T, ArtifactOfferType>) {
        // An enumeration is neither arithmetic nor a record with fields, so it needs its own case
        // before the last one.
        return value == ArtifactOfferType::Buy ? "Buy" : "Sell";
    } else if constexpr (std::is_arithmetic_v<T>) {
        return value;
    } else if constexpr (JsonFields::IsOptional<T>) {
        return value ? Show(*value) : Json();
    } else if constexpr (JsonFields::IsTiers<T>) {
        return value.Present() ? Show(value.Values()) : Json();
    } else if constexpr (JsonFields::IsRange<T>) {
        Json shown = Json::array();
        for (const auto& item : value) shown.push_back(Show(item));
        return shown;
    } else {
        // Whatever is left must be a type that VisitFields accepts. Its fields are shown
        // recursively and keep their order, because the JSON type is the ordered one.
        Json shown = Json::object();
        Base::VisitFields(value, [&](const char* name, const auto& field) { shown[name] = Show(field); });
        return shown;
    }
}

// Returns the new values of the fields that differ, compared in their shown form. Fields are
// matched by position, which works because both configs have the same type and are visited in the
// same order.
Json ShowChanges(const LevelConfig& base, const LevelConfig& changed) {
    std::vector<Json> before;
    Base::VisitFields(base, [&](const char*, const auto& field) { before.push_back(Show(field)); });
    Json changes = Json::object();
    size_t index = 0;
    Base::VisitFields(changed, [&](const char* name, const auto& field) {
        Json after = Show(field);
        // The index must advance for unchanged fields too, or the later comparisons would use the
        // wrong field.
        if (after != before[index++]) changes[name] = std::move(after);
    });
    return changes;
}

// ---- The player

template <class T>
T Next(std::vector<T>& list) {
    // Takes entries from the front but keeps the last one, which then repeats forever. The list
    // 8000, 12000, 15000 gives 15000 from the third call on.
    if (list.empty()) throw std::invalid_argument("The human's results need at least one entry.");
    const T next = list.front();
    if (list.size() > 1) list.erase(list.begin());
    return next;
}

// Rounds down for negative values too, where plain division rounds towards zero: -7 / 4 is -1 with
// remainder -3, so the result is -2. This matters when the player's money is negative. The divisor
// must be positive.
int FloorDivide(int value, int divisor) { return value / divisor - (value % divisor < 0 ? 1 : 0); }

// Plays a campaign with the given options and records everything that happens.
class RecordedSeat : CampaignSeat {
public:
    // The base class is built first, from the parameter rather than the member, which is why Begin
    // is static. The member is a separate copy whose lists are used up during play.
    RecordedSeat(Campaign definition, const ScriptedCampaignOptions& options)
        : CampaignSeat(Begin(std::move(definition), options)), options(options), campaign(data.Campaign) {
        // Purchases are only collected here. BuyLand moves them into the year's record.
        onUpgrades = data.RivalBoughtUpgrades.Subscribe([this](auto&, const TenantUpgradesEventArgs& args) {
            Json names = Json::array();
            for (const CampaignUpgrade* upgrade : args.BoughtUpgrades) names.push_back(upgrade->Name);
            rivalUpgrades.push_back({{"tenant", args.Tenant.Name}, {"upgrades", std::move(names)}});
        });
    }

    // The head of the document is filled before the first year is played and shows the starting
    // state.
    Json Play() {
        Json document{
            {"seed", options.Seed},     {"campaign", campaign->Name},    {"maxOccasions", campaign->GetMaxOccasions()},
            {"tenants", ShowTenants()}, {"estates", Show(data.Estates)}, {"levelStocks", data.LevelStocks}};
        Json occasions = Json::array();
        for (int i = 0; i < options.Occasions; ++i) {
            occasions.push_back(DescribeYear());
            // The year in which the campaign ended or an auction got stuck is still part of the
            // record.
            if (isStuck || data.PlayerLost() || data.PlayerWon()) break;
        }
        document["occasions"] = std::move(occasions);
        // Must come last, since it needs the final holdings and all yearly records.
        ShowFinalHoldings(document);
        return document;
    }

private:
    // Prepares the definition before it is wrapped as const. The character is applied twice: first
    // to the definition, then, if one is named, to the generated data.
    static CampaignData Begin(Campaign definition, const ScriptedCampaignOptions& options) {
        ApplyCharacter(definition, options.Character);
        std::vector<int> trim = options.Trim;
        // Answers successive choices with the entries of Trim, in order, and with 0 once they are
        // used up. It refers to the local copy, so it must not be called after this function
        // returns.
        const auto pick = [&trim](int) {
            if (trim.empty()) return 0;
            const int index = trim.front();
            trim.erase(trim.begin());
            return index;
        };
        CampaignData begun = CampaignData::GenerateCampaignData(std::make_shared<const Campaign>(std::move(definition)),
                                                                static_cast<uint64_t>(options.Seed), pick);
        if (!options.Character.empty()) begun.ChooseCharacter(options.Character);
        return begun;
    }

    // Returns a seed for the rivals' decisions. It is derived from the campaign's seed, so that a run can be repeated;
    // in the game, these seeds are random.
    int GetAiSeed(int which) const {
        // Unsigned arithmetic makes overflow well defined, and the mask keeps the result from
        // being negative. Seed 7 in year 2 with which = 1 gives 217 + 2018 + 1 = 2236. Land uses 1
        // and shares use 2, so that the two auctions of a year get different seeds.
        return static_cast<int>((static_cast<uint64_t>(options.Seed) * 31 +
                                 static_cast<uint64_t>(data.Occasion) * 1009 + static_cast<uint64_t>(which)) &
                                0x7FFFFFFF);
    }

    // Upgrades and artifacts are left null here, which reserves their place in the key order until
    // ShowFinalHoldings fills them in.
    Json ShowTenants() const {
        Json shown = Json::array();
        for (const TenantData& tenant : data.Tenants) {
            shown.push_back({{"Name", tenant.Name},
                             {"Money", tenant.Money()},
                             {"Stocks", tenant.Stocks},
                             {"Away", tenant.Away},
                             {"LoanUnits", tenant.LoanUnits},
                             {"Diamonds", tenant.Diamonds},
                             {"Dynamites", tenant.Dynamites},
                             {"OwnedUpgrades", nullptr},
                             {"Artifacts", nullptr},
                             {"CurrentEstateID", tenant.CurrentEstateID},
                             {"LastEstateID", tenant.LastEstateID},
                             {"LastProfit", tenant.LastProfit},
                             {"LastDepthReached", tenant.LastDepthReached},
                             {"MaxDepthReached", tenant.MaxDepthReached.m_rawValue},
                             {"AIUpgradeProfileIndex", tenant.AIUpgradeProfileIndex}});
        }
        return shown;
    }

    // Writes the holdings from the end of the run into every tenant list, including those of early
    // years. They therefore don't tell when something was bought.
    void ShowFinalHoldings(Json& document) const {
        const auto fill = [this](Json& tenants) {
            // Matches tenants by position, so data.Tenants must keep the order it had when the
            // lists were recorded.
            for (size_t i = 0; i < tenants.size(); ++i) {
                tenants[i]["OwnedUpgrades"] = data.Tenants[i].OwnedUpgrades;
                tenants[i]["Artifacts"] = data.Tenants[i].Artifacts;
            }
        };
        fill(document["tenants"]);
        for (Json& occasion : document["occasions"]) {
            fill(occasion["after"]["tenants"]);
            // Only years with a deep level have this entry. Without the check, the lookup would
            // add an empty one to the other years.
            if (occasion.contains("deepLevel")) fill(occasion["deepLevel"]["tenants"]);
        }
    }

    // Starts a new record, lets PlayOccasion fill it through the overridden steps and hands it
    // over. The values at the top are read before the year is played, as playing may change them.
    Json DescribeYear() {
        out = {{"occasion", data.Occasion},
               {"area", data.GetCurrentAreaIndex()},
               {"currentSeed", static_cast<int64_t>(data.CurrentSeed)},
               {"bestEstate", data.GetCurrentAreaIndex() >= 0 ? data.GetBestEstateIndex() : -1}};
        if (!data.IsEndGame() && campaign->NumHigherLowerCards != 0) out["higherLower"] = ShowCards();
        PlayOccasion();
        // The events must be shown before they are cleared, and cleared so that the next year
        // lists only its own.
        out["after"] = ShowTown();
        data.EndGameEvents.clear();
        Pause();
        // Being a member, the record would be copied without the move. The next call assigns it
        // anew.
        return std::move(out);
    }

    // Passes the campaign's state to the callback from the options, if there is one.
    void Pause() override {
        if (options.BetweenSteps) options.BetweenSteps(data);
    }

    Json ShowTown() {
        Json events = Json::array();
        for (const EndGameEvent& event : data.EndGameEvents) {
            // Events refer to tenants by index, and the record uses names instead.
            events.push_back({{"type", EndGameEventTypeName(event.Type)},
                              {"tenant", data.Tenants[static_cast<size_t>(event.Tenant)].Name},
                              {"round", event.RoundNumber}});
        }
        const TenantData* winner = data.DetermineWinner();
        return {{"occasion", data.Occasion},
                {"tenants", ShowTenants()},
                {"offers", Json{{"saloon", Show(data.SaloonOffers)},
                                {"dynamite", Show(data.DynamiteOffer)},
                                {"diamond", data.DiamondOffer},
                                {"market", Show(data.ArtifactMarketOffers)}}},
                {"stocks", data.GetStocks()},
                {"currentSeed", data.CurrentSeed},
                {"bankruptOccasions", data.BankruptOccasions},
                {"artifactCollectionBonus", data.ArtifactCollectionBonus},
                {"endGameEvents", std::move(events)},
                {"playerLost", data.PlayerLost()},
                {"playerWon", data.PlayerWon()},
                {"winner", winner ? Json(winner->Name) : Json()}};
    }

    // Deals the cards in a separate game with the campaign's seed, only to list them. No round is
    // played.
    Json ShowCards() const {
        const int seed = data.HigherLowerSeed();
        Json names = Json::array();
        const HigherLowerLocal game(campaign->NumHigherLowerCards, seed);
        for (const PlayingCard& card : game.Cards()) names.push_back(card.ToString());
        return {{"seed", seed}, {"cards", std::move(names)}};
    }

    // ---- Land

    // Returns the richest estate that costs at most a quarter of the player's money, or else the first one without a
    // bid.
    Estate& ChooseEstate(const ILandAuction& auction) {
        if (options.Bids) {
            Estate* richest = nullptr;
            for (Estate* estate : auction.PlayableEstates()) {
                // With 10000 in money, estates up to 2500 qualify. The price is the one for the
                // next bid as the auction stands now, so the choice can change from turn to turn.
                if (auction.EstateBidPrice(*estate) > FloorDivide(Me().Money(), 4)) continue;
                // Among equally rich estates, the first one stays chosen.
                if (!richest || estate->OilSupply > richest->OilSupply) richest = estate;
            }
            if (richest) return *richest;
        }
        const auto free = [&](const Estate* estate) { return !auction.EstateHasBid(*estate); };
        // Also used when the player doesn't bid by policy or finds every estate too expensive. At
        // least one estate must still be without a bid.
        return **std::ranges::find_if(auction.PlayableEstates(), free);
    }

    void BuyLand() override {
        // From the second year on, the player borrows until the lowest bid is affordable. With
        // -1500 in money, loans of 1000 and a first bid of 500, two loans are enough. The loan
        // size has to be positive, or the loop would never end.
        const LandAuctionConfig ladder = LandAuctionConfig::Classic();
        while (data.Occasion > 1 && Me().Money() < ladder.BidStart && campaign->LoanUnitSize > 0) TakeLoan();
        const int seed = GetAiSeed(1);
        LandAuctionLocal auction(ladder, LandAuctionAIConfig::Classic(), data, Me(), seed);
        Json steps = Json::array();
        // Serves both real bids and assigned estates, so the steps look the same in the first year
        // and later. The previous tenant is null if nobody was outbid.
        const auto note = [&steps](auto&, const LandAuctionBidEventArgs& args) {
            steps.push_back({{"tenant", args.Tenant.Name},
                             {"estate", args.Estate.ID},
                             {"bid", args.Bid},
                             {"previous", args.PreviousTenant ? Json(args.PreviousTenant->Name) : Json()}});
        };
        // Both subscriptions must exist before the auction starts, or its first steps would be
        // missing.
        const Base::Subscription bids = auction.BidMade.Subscribe(note);
        const Base::Subscription gifts = auction.EstateAssigned.Subscribe(note);
        // Puts each name into the slot of its turn; tenants with a negative turn get none. Turns
        // 1, -1 and 0 for A, B and C give C, A and an empty slot, which is then erased.
        std::vector<std::string> order(data.Tenants.size());
        for (const TenantData& tenant : data.Tenants) {
            const int turn = auction.TurnOrder(tenant);
            if (turn >= 0) order[static_cast<size_t>(turn)] = tenant.Name;
        }
        std::erase(order, std::string());

        // In the first year, estates are handed out instead of auctioned. Later, an auction that
        // doesn't start leaves the steps empty.
        if (data.Occasion == 1) {
            auction.AssignFreeEstates(campaign->FreeLandCentre());
        } else if (auction.StartAuction()) {
            while (!auction.Done()) {
                if (auction.IsAITurn()) {
                    auction.ProcessAITurn();
                } else if (!auction.MakePlayerBid(ChooseEstate(auction))) {
                    // A refused bid leaves the turn with the player, so going on would repeat the
                    // same attempt endlessly.
                    throw std::logic_error("The human can't pay for any estate.");
                }
            }
        }
        out["landAuction"] = {{"aiSeed", seed}, {"steps", std::move(steps)}, {"turnOrder", order}};
        // Contains what rivals bought since the previous land auction. Purchases after this point
        // appear in the next year's record.
        out["rivalUpgrades"] = std::exchange(rivalUpgrades, Json::array());
    }

    // ---- Stocks

    void BuyStocks() override {
        const int seed = GetAiSeed(2);
        // The player offers at most half of their money, or nothing if the policy is not to bid.
        const int limit = options.Bids ? FloorDivide(Me().Money(), 2) : 0;
        // The kind is set by the chosen auction, but listing it here makes it the first key.
        Json log{{"kind", ""}, {"aiSeed", seed}, {"stocks", data.GetStocks()}};
        switch (options.StockAuction) {
            case StockAuctionKind::Clock:
                PlayClockAuction(log, seed, limit);
                break;
            case StockAuctionKind::Sealed:
                // Raises the bid to at least 1, so a player who doesn't want to bid still hands in
                // an offer of 1.
                PlaySealedAuction(log, seed, std::max(1, limit));
                break;
            case StockAuctionKind::Vantrel:
                PlayVantrelAuction(log, seed, limit);
                break;
        }
        out["stockAuction"] = std::move(log);
    }

    void PlayClockAuction(Json& log, int seed, int limit) {
        StockAuction auction(StockAuctionConfig::Classic(), StockAuctionAIConfig::Classic(), data, Me(),
                             static_cast<uint64_t>(seed));
        log["kind"] = "clock";
        // The starting price and the rivals' limits are noted before Watch runs the auction. The
        // tick, winner and price are only meaningful afterwards.
        log["startingPrice"] = auction.StartingPrice();
        Json limits = Json::object();
        for (const auto& [rival, bid] : auction.RivalBids()) limits[rival->Name] = bid;
        log["limits"] = std::move(limits);
        Watch(auction, limit);
        log["tick"] = auction.CurrentTick();
        log["winner"] = auction.Winner()->Name;
        log["price"] = auction.CurrentPrice();
    }

    void PlaySealedAuction(Json& log, int seed, int bid) {
        StockAuctionBlind auction(data, static_cast<uint64_t>(seed));
        // The player's bid has to be in before the offers and the winner are read.
        auction.MakePlayerBid(bid);
        log["kind"] = "sealed";
        Json offers = Json::array();
        // Offers carry no names; they follow the order of the tenants.
        for (const TenantData& tenant : data.Tenants) offers.push_back(auction.GetOffer(tenant));
        log["offers"] = std::move(offers);
        log["winner"] = auction.GetWinner().Name;
        log["price"] = auction.GetOffer(auction.GetWinner());
    }

    void PlayVantrelAuction(Json& log, int seed, int limit) {
        Vantrel::StockAuctionVantrel auction(data, Vantrel::StockAuctionVantrelConfig::Classic(),
                                             StockAuctionAIConfig::Classic(),
                                             Vantrel::StockAuctionVantrelAIConfig::Classic(), data.GetStocks(), seed);
        log["kind"] = "vantrel";
        log["startingOffer"] = auction.StartingBid();
        Json limits = Json::object();
        for (const Vantrel::StockAuctionVantrelPlayer* rival : auction.Rivals())
            limits[rival->Tenant->Name] = rival->MaxDesiredBid;
        log["limits"] = std::move(limits);
        Json bids = Json::array();
        // Needed before Outbid, which plays the auction, so that every bid is noted with its time.
        const Base::Subscription onBid = auction.BidMade.Subscribe([&](auto&, const auto& args) {
            bids.push_back({{"time", auction.Time()}, {"tenant", args.Bidder.Tenant->Name}, {"bid", args.Bid}});
        });
        // The cap only matters when money is negative: 5000 keeps its limit of 2500, but -1000 has
        // a limit of -500, which becomes -1000.
        Outbid(auction, std::min(limit, Me().Money()), true);
        log["bids"] = std::move(bids);
        // A deadlocked auction has no result to record. The flag makes Play stop after this year,
        // and the bids made so far stay in the log.
        if (auction.Deadlocked()) {
            isStuck = true;
            log["stuck"] = true;
            return;
        }
        log["time"] = auction.Time();
        log["winner"] = auction.CurrentHighestBidder()->Tenant->Name;
        log["price"] = auction.CurrentHighestBid();
    }

    // ---- The town

    void TakeLoan() {
        // The debt is counted in units, so the count and the money must change together.
        ++Me().LoanUnits;
        Me().AddMoney(campaign->LoanUnitSize);
    }

    // Buys an upgrade, a saloon offer and dynamite if each of them is cheap. Takes a loan every third year, and may
    // drill for water.
    void Shop() override {
        // Without bidding, the player buys nothing, takes no loan here and gets no entry for
        // purchases.
        if (!options.Bids) return;
        Json bought = Json::object();
        TenantData& human = Me();
        // Reads the money at the time of each check, and the later limits do the same. If an
        // upgrade for 3000 leaves 6000 of 9000, a saloon offer may cost at most 600.
        const auto cheap = [&](const CampaignUpgrade& upgrade) {
            return data.UpgradeAvailable(upgrade, human) && upgrade.Price <= FloorDivide(human.Money(), 3);
        };
        const auto upgrade = std::ranges::find_if(campaign->Upgrades, cheap);
        // Takes the first cheap upgrade in the campaign's order and records it only if the
        // purchase succeeded.
        if (upgrade != campaign->Upgrades.end() && data.TenantBuyUpgrade(human, *upgrade)) {
            bought["upgrade"] = upgrade->Name;
        }
        const auto offer = std::ranges::find_if(
            data.SaloonOffers, [&](const SaloonOffer& o) { return o.Price <= FloorDivide(human.Money(), 10); });
        if (offer != data.SaloonOffers.end()) {
            data.BuySaloonOffer(human, *offer);
            bought["saloonOffer"] = offer->ID;
        }
        if (data.DynamiteOffer && data.DynamiteOffer->Price <= FloorDivide(human.Money(), 10)) {
            data.BuyDynamite(human);
            bought["dynamites"] = human.Dynamites;
        }
        if (data.Occasion % 3 == 0) TakeLoan();
        // Drilling needs a campaign that allows it, a year in which water maps have begun and an
        // estate to drill on.
        if (campaign->WaterTestDrillMaxCount != 0 && campaign->FirstWaterMapOccasion <= data.Occasion &&
            data.GetBestEstateIndex() >= 0) {
            data.DrillForWater(data.GetBestEstateIndex());
        }
        // Totals after all purchases and loans, not the changes made here.
        bought["loanUnits"] = human.LoanUnits;
        bought["money"] = human.Money();
        out["purchases"] = std::move(bought);
    }

    // ---- Levels

    void PlayDeepLevel() override {
        Json target = Show(data.GetCurrentDeepModeTarget(data.Occasion));
        // Keeps the key but leaves its content out of the record.
        target["AIDepthRanges"] = nullptr;
        // The target, input and config must be taken before FinishLevel, which moves the campaign
        // on.
        const DeepModeLevelGenInput input = data.CreateDeepModeLevelGenInput();
        const LevelConfig config = data.CreateDeepModeLevelConfig(Me());
        LevelResult result;
        const int depth = Next(options.Depths);
        result.DepthReached = Fix32(depth);
        // The result only points to the local config, which therefore has to live until
        // FinishLevel returns.
        result.DeepModeConfig = &config;
        // The simulated player neither finds diamonds nor uses up dynamite in a deep level.
        result.OwnedDiamonds = Me().Diamonds;
        result.RemainingDynamite = Me().Dynamites;
        // The target is compared with a tenth of the depth: a depth of 250 meets a target of 25
        // but not one of 26. If the target is missed, the profit keeps its default.
        if (config.DepthTarget <= result.DepthReached / Fix32(10)) {
            result.Profit = static_cast<int>(config.DepthTargetMoneyReward);
        }
        data.FinishLevel(result);
        Json rewards = Json::array();
        // Taking the events out of the data keeps them from being listed again in a later year.
        for (const auto& event : std::exchange(data.TenantWonDepthStocksEvents, {})) {
            rewards.push_back({{"Tenant", data.Tenants[static_cast<size_t>(event.Tenant)].Name},
                               {"Depth", event.Checkpoint.Depth},
                               {"Stocks", event.Checkpoint.Stocks}});
        }
        // The tenants are shown as they are right after the level, while the input and config
        // describe the time before it.
        out["deepLevel"] = {{"target", std::move(target)},
                            {"input", Show(input)},
                            {"configChanges", ShowChanges(campaign->DeepModeConfig, config)},
                            {"depth", depth},
                            {"tenants", ShowTenants()},
                            {"stockRewards", std::move(rewards)}};
    }

    void PlayLevel() override {
        TenantData& human = Me();
        const LevelGenInput input = data.CreateLevelGenInput(human);
        Json shownInput = Show(input);
        shownInput.erase("Empty");
        LevelResult result;
        result.Profit = Next(options.Profits);
        // A player who finds treasures brings home one diamond more, if the level has one: 2
        // become 3. Otherwise, the number stays the same.
        result.OwnedDiamonds = human.Diamonds + (options.FindsTreasures && input.HasDiamond ? 1 : 0);
        result.RemainingDynamite = human.Dynamites;
        if (options.FindsTreasures) result.FoundArtifact = input.Artifact;
        // Recorded before FinishLevel, so the land price, config changes and debt are those under
        // which the level was played. The player must own an estate at this point.
        out["level"] = {{"input", std::move(shownInput)},
                        {"landPrice", human.GetCurrentEstate(data)->Price},
                        {"configChanges", ShowChanges(campaign->Config, data.CreateLevelConfig(human))},
                        {"profit", result.Profit},
                        {"debt", data.GetTenantDebt(human)}};
        data.FinishLevel(result);
    }

    // Next removes entries from its lists of profits and depths, so this must be the seat's own
    // copy.
    ScriptedCampaignOptions options;
    CampaignPtr campaign;
    // Keeps the handler for rivals' purchases registered. The handler refers to this object, which
    // must therefore stay in place.
    Base::Subscription onUpgrades;
    Json out;  // the record of the current year
    Json rivalUpgrades = Json::array();
};

}  // namespace

nlohmann::ordered_json PlayScripted(Campaign campaign, const ScriptedCampaignOptions& options) {
    return RecordedSeat(std::move(campaign), options).Play();
}

// Reads a name made of definition, auction, policy and seed, separated by hyphens, so the first
// three can't contain one. For example, "rich_x-clock-bid-42" loads the campaign "x", gives
// tenants 60000 to start with, uses the clock auction, lets the player bid and sets the seed to
// 42.
RecordedCampaign::RecordedCampaign(const std::string& name, const RuleTextSource& texts) {
    std::istringstream words(name);
    std::string definition, auction, policy;
    std::getline(std::getline(std::getline(words, definition, '-'), auction, '-'), policy, '-') >> Options.Seed;
    const bool isRich = definition.starts_with("rich_");
    Definition = LoadCampaign(isRich ? definition.substr(5) : definition, texts);
    if (isRich) Definition.TenantStartingMoney = 60000;
    // Any name other than "clock" and "sealed" selects the Vantrel auction. Likewise, any policy
    // other than "bid" means that the player doesn't bid.
    Options.StockAuction = auction == "clock"    ? StockAuctionKind::Clock
                           : auction == "sealed" ? StockAuctionKind::Sealed
                                                 : StockAuctionKind::Vantrel;
    Options.Bids = policy == "bid";
    Options.Profits = {8000, 12000, 15000};
}

Json RecordedCampaign::Play() const {
    // Has to exist before the campaign is played in order to catch its messages. The definition
    // and options are passed as copies, so Play can be called repeatedly.
    const FailedEditLog log;
    Json played = PlayScripted(Definition, Options);
    played["log"] = log.Lines;
    return played;
}

// Redirects the program's logging to this object, which must stay at the same address while it is
// registered.
FailedEditLog::FailedEditLog() {
    Base::ConfigureLogging(
        [this](auto, std::string_view line) {
            // Drops whatever precedes the message, and ignores lines about anything else.
            const size_t start = line.find("Could not apply modifier ");
            if (start == std::string_view::npos) return;
            std::string_view message = line.substr(start);
            // Shortens the message to the modifier's name. A multiplier's message stays complete, because it also
            // contains the reason.
            if (!line.starts_with("[ConfigMultiplier]")) {
                // Searches for the first space after the fixed words, so "Could not apply modifier
                // X because" becomes "Could not apply modifier X". Without such a space, the whole
                // message is kept.
                const size_t name = std::string_view("Could not apply modifier ").size();
                message = message.substr(0, message.find(' ', name));
            }
            // Stores a copy, because the view is only valid during the call.
            Lines.emplace_back(message);
        },
        Base::LogLevel::Error);
}

// Removes the handler, which would otherwise write to a destroyed object. Logging gets fixed
// settings here, not the ones it had before.
FailedEditLog::~FailedEditLog() { Base::ConfigureLogging({}, Base::LogLevel::Warn); }

}  // namespace Gushmere::Campaign
