#include "tools/campaign-player/CampaignPlayer.hpp"

#include <algorithm>
#include <cmath>
#include <random>

#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/CampaignSeat.hpp"
#include "core/campaign/LandAuction.hpp"
#include "core/campaign/StockAuction.hpp"
#include "core/campaign/StockAuctionVantrel.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Campaign {

StockAuctionKind FindStockExchange(const Campaign& campaign) {
    if (campaign.StockExchange == "vantrel") return StockAuctionKind::Vantrel;
    return campaign.StockExchange == "sealed" ? StockAuctionKind::Sealed : StockAuctionKind::Clock;
}

PlayStyle ChooseStyle(const LevelConfig& rules, const LevelGenInput& land) {
    PlayStyle style = *FindPlayStyle("sound");
    const bool rich = land.OilSupply > 15000;
    if (rich) {
        style.MaxRigs = 3;
        style.MaxWagons = 16;
        style.Dowsers = 12;
    }
    style.Hurries = rich;
    if (IsOffered(rules, CommandIDs::BUYMOLE)) style.Moles = rich ? 5 : 1;
    if (IsOffered(rules, CommandIDs::BUYSCANNER)) style.Scanners = rich ? 2 : 0;
    style.BoostsPrices = land.GasSupply > 800;
    style.Refines = land.WaterSupply > 1200 && IsOffered(rules, CommandIDs::SILOTOREFINERY);
    return style;
}

namespace {

constexpr double MoneyPerOil = 0.45;  // the estimated income per unit of oil in the ground
constexpr int Pocket = 4000;          // money that the player keeps for the next land auction
constexpr int MostLoans = 1000;       // an upper limit; no human player would take so many loans

class Player : CampaignSeat {
public:
    Player(const CampaignPtr& campaign, const std::string& character, const Worth& worth, uint64_t seed, double skill,
           const Limits& limits)
        : CampaignSeat(CampaignData(campaign)),
          campaign(campaign),
          limits(limits),
          worth(worth),
          skill(skill),
          random(seed) {
        data = CampaignData::GenerateCampaignData(campaign, seed, [this](int count) { return Pick(count); });
        data.ChooseCharacter(character);
        for (const CampaignUpgrade& upgrade : campaign->Upgrades) {
            taste[upgrade.Name] = std::exp(std::normal_distribution(0.0, 0.45)(random));
        }
        for (const TenantData& tenant : data.Tenants) {
            Story::Seat& seat = story.Seats.emplace_back();
            seat.Name = tenant.Name;
            seat.Profile = tenant.AIUpgradeProfileIndex;
        }
    }

    Story Play() {
        while (!data.PlayerLost() && !data.PlayerWon() && data.Occasion < campaign->GetMaxOccasions() + 8) {
            year = {};
            year.Money = Me().Money();
            for (size_t i = 1; i < data.Tenants.size(); ++i) year.RivalMoney += data.Tenants[i].Money() / 3;
            if (!PlayOccasion()) break;
            data.EndGameEvents.clear();
        }
        return Tell();
    }

private:
    int Pick(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    double Progress() const { return static_cast<double>(data.Occasion) / campaign->GetMaxOccasions(); }

    int RichestRival() {
        int richest = 0;
        for (const TenantData& tenant : data.Tenants) {
            if (&tenant != &Me() && !tenant.Away) richest = std::max(richest, tenant.Money());
        }
        return richest;
    }

    void PlayDeepLevel() override {
        const auto level = data.CreateCampaignDeepModeLevel(Me(), false, true);
        Gushmere::PlayLevel(*level, *FindPlayStyle("sound"));
        story.Depths.push_back(Fix32::FloorToInt(GetDepthReached(level->Data()) / 10));
        data.FinishLevel(*level);
        for (size_t i = 0; i < data.Tenants.size(); ++i) {
            story.Seats[i].Deepest = std::max(story.Seats[i].Deepest, data.Tenants[i].LastDepthReached);
        }
    }

    void PlayLevel() override {
        year.LandPrice = Me().GetCurrentEstate(data)->Price;
        const auto level = data.CreateCampaignLevel(Me(), false, true);
        Gushmere::PlayLevel(*level, ChooseStyle(level->Config(), *level->Data().SourceLevelGenInput));
        const int before = Me().Money();
        if (skill != 1) Me().AddMoney(static_cast<int>((skill - 1) * level->Stats->CalcMoneyEarned()));
        data.FinishLevel(*level);
        year.Profit = Me().Money() - before;
        for (size_t i = 1; i <= limits.Friends; ++i) {
            const double luck = std::exp(std::normal_distribution(0.0, 0.3)(random));
            data.Tenants[i].AddMoney(static_cast<int>(year.Profit * luck) -
                                     static_cast<int>(data.Tenants[i].LastProfit));
        }
        for (size_t i = 1; i < data.Tenants.size(); ++i) {
            year.RivalProfit += static_cast<int>(data.Tenants[i].LastProfit) / 3;
            story.Seats[i].Earned += static_cast<int>(data.Tenants[i].LastProfit);
        }
        story.Seats[0].Earned += year.Profit;
        story.Years.push_back(year);
    }

    // ---- Land: estates near good finds are promising, a diamond or a full cabinet reveals the best estate, and the
    // price counts.

    double Expect(const Estate& estate) {
        const CampaignArea& area = campaign->Areas[static_cast<size_t>(estate.AreaIndex)];
        double sum = area.AvgOilSupply.Double();
        double weight = 1;
        for (const Estate& played : data.Estates) {
            if (!played.Played() || played.AreaIndex != estate.AreaIndex) continue;
            const double near = 1 - played.Position.DistanceTo(estate.Position).Double() / 130;
            if (near <= 0) continue;
            sum += 2 * near * played.OilSupply;
            weight += 2 * near;
        }
        const double expected = sum / weight;
        const bool isMarked =
            (Me().UsedDiamond || data.ArtifactCollectionBonus) && estate.ID == data.GetBestEstateIndex();
        return isMarked ? std::max(expected * 1.35, expected + 3000) : expected;
    }

    void BuyLand() override {
        const LandAuctionConfig ladder = campaign->LandAuctionConfig;
        const bool mayLend = data.Occasion > limits.YearsWithoutLoans;
        const int mostLoans = IsOnCredit() ? MostLoans : 20;
        while (mayLend && data.Occasion > 1 && Me().Money() < ladder.BidStart && Me().LoanUnits < mostLoans) Borrow(1);
        LandAuctionLocal auction(ladder, LandAuctionAIConfig::Classic(), data, Me(), Pick(1 << 30));
        if (data.Occasion == 1) {
            auction.AssignFreeEstates(campaign->FreeLandCentre());
            return;
        }
        isStuck = Me().Money() < ladder.BidStart;
        if (isStuck) return;
        data.UseDiamond(Me());
        const int months = campaign->LevelLengths[static_cast<size_t>(data.Occasion) - 1];
        const double share = months == 12 ? 1 : months == 6 ? 0.5 : 0.2;
        std::map<int, double> values;
        for (const Estate* estate : auction.PlayableEstates())
            values[estate->ID] = Expect(*estate) * MoneyPerOil * share;
        const auto watching = auction.BidMade.Subscribe([&](auto&, const LandAuctionBidEventArgs& bid) {
            year.DearestLand = std::max(year.DearestLand, bid.Bid);
            year.Overbids += bid.PreviousTenant != nullptr;
            year.PlayerOverbids += bid.PreviousTenant == &Me();
        });
        year.Auctioned = auction.StartAuction();
        while (!auction.Done()) {
            if (auction.IsAITurn()) {
                auction.ProcessAITurn();
                continue;
            }
            Estate* best = nullptr;
            double most = -1e9;
            for (Estate* estate : auction.PlayableEstates()) {
                const int price = auction.EstateBidPrice(*estate);
                if (price > Me().Money() || values[estate->ID] - price <= most) continue;
                most = values[estate->ID] - price;
                best = estate;
            }
            auction.MakePlayerBid(*best);
        }
    }

    bool IsOnCredit() const {
        return !data.IsEndGame() && data.Occasion > campaign->GetMaxOccasions() - limits.YearsOnCredit;
    }

    void Borrow(int units) {
        Me().LoanUnits += units;
        Me().AddMoney(units * campaign->LoanUnitSize);
    }

    // ---- Shares: offers a little more than the richest rival probably will, within reason.

    void BuyStocks() override {
        const bool isOnCredit = IsOnCredit() && !Me().HasMajority();
        const int owed = Me().LoanUnits;
        const int wanted = RichestRival() * 6 / 5 + Pocket;
        if (isOnCredit) Borrow(std::clamp((wanted - Me().Money()) / campaign->LoanUnitSize, 0, MostLoans - owed));
        const int money = Me().Money(), stocks = Me().Stocks, price = BidForStocks();
        year.BoughtStocks = Me().Stocks > stocks;
        year.StockPrice = year.BoughtStocks ? money - Me().Money() : price;
        if (isOnCredit) {  // repays the part of the loan that wasn't needed for the shares
            const int spare = std::max(0, Me().Money() - Pocket) / campaign->LoanUnitSize;
            Borrow(-std::min(spare, Me().LoanUnits - owed));
        }
    }

    int BidForStocks() {
        const int seed = Pick(1 << 30);
        const bool done = Me().HasMajority();
        const double ready = data.IsEndGame() ? 1 : std::clamp(0.35 + 0.65 * Progress(), 0.0, 1.0);
        const int purse = std::max(0, Me().Money() - (data.IsEndGame() ? 0 : Pocket));
        const int most = done ? 0 : static_cast<int>(purse * ready);
        const int enough = static_cast<int>(RichestRival() * std::min(1.0, ready + 0.1) * 1.04) + 1;
        const int offer = std::min(most, enough);
        switch (FindStockExchange(*campaign)) {
            case StockAuctionKind::Clock: {
                StockAuction auction(StockAuctionConfig::Classic(), StockAuctionAIConfig::Classic(), data, Me(),
                                     static_cast<uint64_t>(seed));
                Watch(auction, done ? -1 : offer);
                return auction.CurrentPrice();
            }
            case StockAuctionKind::Sealed: {
                StockAuctionBlind auction(data, static_cast<uint64_t>(seed));
                auction.MakePlayerBid(std::max(1, offer));
                return auction.GetOffer(auction.GetWinner());
            }
            case StockAuctionKind::Vantrel:
                break;
        }
        StockAuctionVantrel::StockAuctionVantrel auction(
            data, StockAuctionVantrel::StockAuctionVantrelConfig::Classic(), StockAuctionAIConfig::Classic(),
            StockAuctionVantrel::StockAuctionVantrelAIConfig::Classic(), data.GetStocks(), seed);
        Outbid(auction, most);  // all bids are visible, so the player bids no more than necessary
        return auction.CurrentHighestBid();
    }

    // ---- The town

    void Shop() override {
        Trade();
        BuyInventions();
        TakeDeals();
    }

    void Trade() {
        const auto& least = campaign->DiamondPricesMin;
        const auto& greatest = campaign->DiamondPricesMax;
        if (!least.empty() && data.DiamondOffer >= (least.front() + greatest.back()) / 2) {
            Me().AddMoney(int64_t{data.DiamondOffer} * std::exchange(Me().Diamonds, 0));
        }
        for (ArtifactMarketOffer& offer : data.ArtifactMarketOffers) {
            int& owned = Me().Artifacts[offer.ArtifactName];
            if (offer.Type == ArtifactOfferType::Buy && owned > 1) {
                --owned;
                Me().AddMoney(offer.Price);
            } else if (offer.Type == ArtifactOfferType::Sell && owned == 0 && offer.Price < Me().Money() / 15) {
                ++owned;
                Me().AddMoney(-offer.Price);
            }
        }
    }

    double WorthOf(const std::string& name) const {
        const auto found = worth.find(name);
        return found == worth.end() ? 0 : found->second;
    }

    void BuyInventions() {
        const int years = campaign->GetMaxOccasions() - data.Occasion + 1;
        while (true) {
            const CampaignUpgrade* best = nullptr;
            const bool hasMoles = IsOffered(data.CreateLevelConfig(Me()), CommandIDs::BUYMOLE);
            double most = 1.5;  // the best ratio of gain to price so far; a ratio of 1.5 or less isn't enough
            for (const CampaignUpgrade* upgrade : data.GetAvailableUpgrades(Me())) {
                if (upgrade->Price + Pocket / 2 > Me().Money()) continue;
                // Upgrades of moles are useless without moles.
                if (upgrade->Name.starts_with("mole_") && !hasMoles) continue;
                if (limits.YearsOfSale && data.Occasion >= upgrade->Occasion + limits.YearsOfSale) continue;
                const double gain =
                    WorthOf(upgrade->Name) * taste[upgrade->Name] * std::min(years, 12) / upgrade->Price;
                if (gain > most) {
                    most = gain;
                    best = upgrade;
                }
            }
            if (!best || !data.TenantBuyUpgrade(Me(), *best)) return;
        }
    }

    void TakeDeals() {
        for (const SaloonOffer& offer : data.SaloonOffers) {
            ++story.DealsOffered[offer.DefinitionName];
            const double gain = WorthOf(offer.DefinitionName + "/" + std::to_string(offer.Group)) *
                                std::exp(std::normal_distribution(0.0, 0.4)(random));
            if (gain < offer.Price || offer.Price + Pocket / 4 > Me().Money()) continue;
            data.BuySaloonOffer(Me(), offer);
            ++story.DealsTaken[offer.DefinitionName];
        }
    }

    Story Tell() {
        story.Won = data.PlayerWon();
        // A player who has no money for land and can't borrow any also counts as bankrupt.
        story.Bankrupt = data.Bankrupt() || (isStuck && !data.IsEndGame());
        story.Money = Me().Money();
        if (const TenantData* winner = data.DetermineWinner()) {
            story.Winner = winner->Name;
            story.Won = story.Won || winner <= &data.Tenants[limits.Friends];
        }
        for (size_t i = 0; i < data.Tenants.size(); ++i) {
            story.Seats[i].Stocks = data.Tenants[i].Stocks;
            story.Seats[i].Upgrades = data.Tenants[i].OwnedUpgrades;
        }
        for (const auto& [name, count] : Me().Artifacts) story.Artifacts += count > 0;
        return std::move(story);
    }

    CampaignPtr campaign;
    const Limits& limits;
    const Worth& worth;
    double skill;
    std::mt19937_64 random;
    std::map<std::string, double, std::less<>> taste;
    Story story;
    Story::Year year;
};

}  // namespace

Story PlayCampaign(const CampaignPtr& campaign, const Worth& worth, uint64_t seed, double skill, const Limits& limits) {
    // If no character is given, successive seeds use the characters in turn.
    const auto& people = campaign->PossibleTenants;
    const std::string& character =
        limits.Character.empty() ? people[static_cast<size_t>(seed) % people.size()].Name : limits.Character;
    Campaign definition = *campaign;
    ApplyCharacter(definition, character);
    return Player(std::make_shared<const Campaign>(std::move(definition)), character, worth, seed, skill, limits)
        .Play();
}

}  // namespace Gushmere::Campaign
