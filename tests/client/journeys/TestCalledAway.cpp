#include <map>
#include <random>
#include <set>
#include <typeinfo>

#include "client/screens/profits/ProfitsWindow.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/journeys/Purse.hpp"
#include "tests/client/journeys/Tourist.hpp"

namespace {

using namespace Gushmere;
using Client::TicketAction;

// Simulates a player who is constantly interrupted: leaves each screen of the town once at a random moment, through the
// menu or by a crash, and then continues. The player does everything that is possible in one year, but never starts the
// next level.
struct Busy : Tourist {
    Busy(const std::string& campaign, int area, unsigned seed) : Tourist(campaign), random(seed) {
        auto& data = Data();
        // At least year 2, since everything is free in year 1.
        data.Occasion = std::max(2, data.GetStartingOccasionForArea(area));
        data.LastDeepModeOccasion = data.Occasion;
        for (auto& tenant : data.Tenants) tenant.SetMoney(60000 + Any(20000));
        for (auto& estate : data.Estates) {
            if (estate.AreaIndex < area) estate.Occasion = 1;
        }
        Campaigns.CampaignSave->IsYearNew = true;
        REQUIRE(Campaigns.SaveCurrentCampaign(false));
    }
    int Any(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

    void SpendYear() {
        GoOn();
        for (int idle = 0, deeds = 0; idle < 60; ++deeds) {
            INFO("last touched " << Last << ", in " << in);
            REQUIRE(Lines.empty());
            REQUIRE(deeds < 3000);
            idle = Do() ? 0 : idle + 1;
            Hand.Wait(0.3f);
        }
        CHECK_MESSAGE(!Street().GetOpenScreen(), "there is nothing more to do in ", in);
        for (const auto& [screen, moment] : moments) CHECK_MESSAGE(moment < 0, "never called away from ", screen);
    }
    const std::map<std::string, int>& GetScreens() const { return moments; }

private:
    bool Do() {
        if (!App.FindScene("town")) return GoOn(), true;
        if (auto* screen = Street().GetOpenScreen()) {
            in = typeid(*screen).name();
            // The maximum number of actions before the player leaves. A window that is only read and closed needs one.
            const int most = dynamic_cast<Client::ProfitsWindow*>(screen) ? 1
                             : dynamic_cast<Client::LandAuction*>(screen) ? 6
                                                                          : 3;
            const auto [known, isNew] = moments.try_emplace(in, Any(most));
            if (known->second >= 0 && known->second-- == 0) return InterruptPlayer(), true;
            return PressAny({"okButton", "yesButton"}) || PlayScreen(*screen);
        }
        if (PressAny({"okButton", "yesButton"})) return true;
        // Leaves a building that the game has opened without a click.
        if (Street().activePanel != Client::BuildingType::NONE) return PressAny({"exitButton"});
        return Street().IsCalm() && TakeNextTicket();
    }
    // Opens the next screen that a building offers: an auction until it is over, any other screen only a few times.
    bool TakeNextTicket() {
        constexpr std::array Screens{TicketAction::LandAuction, TicketAction::StockAuction,
                                     TicketAction::PlayDice,    TicketAction::PlayHigherLower,
                                     TicketAction::MayorsTips,  TicketAction::OpenWaterMap};
        const auto town = Client::TownState::Now();
        for (const Campaign::TownBuilding& building : Campaign::TownBuildings) {
            auto* house = Street().FindBuilding(building.Type);
            if (!house || !house->IsConstructed()) continue;
            for (const auto& ticket : Client::BuildingOffers::Of(building.Type).GetTickets(*town)) {
                const bool isDuty =
                    ticket.Action == TicketAction::LandAuction || ticket.Action == TicketAction::StockAuction;
                if (std::ranges::find(Screens, ticket.Action) == Screens.end()) continue;
                if (!isDuty && ++visits[ticket.Label] > 5) continue;
                return Street().Do(ticket), true;
            }
            const bool isMarket = building.Type == Client::BuildingType::UNDERGROUND;
            if (isMarket && ++visits[building.Name] < 5) return Street().BuildingClicked(building.Type);
        }
        return false;
    }
    void InterruptPlayer() {
        Hand.Wait(static_cast<float>(Any(40)) * 0.1f);
        if (Any(2)) {  // leaves through the town's menu if it is available
            Hand.Type(Engine::Key::Escape);
            Hand.Step(2);
            if (PressAny({"saveAndQuit"})) return Hand.Wait(0.5f);
        }
        if (auto* town = App.FindScene("town")) town->Close();
        Hand.Step(2);
        Scenes.Reset();
        Campaigns.CampaignSave.reset();  // removes the campaign from memory, so that only the saved file remains
    }
    void GoOn() {
        Scenes.ContinueCampaign("mine");
        Hand.Wait(1);
        REQUIRE(App.FindScene("town"));
    }

    std::mt19937 random;
    std::map<std::string, int> moments;  // by screen: how many actions the player still performs; -1 after leaving
    std::map<std::string, int> visits;
    std::string in;
};

// Remembers what each tenant owned at the beginning of the year.
struct Ledger {
    explicit Ledger(const Campaign::CampaignData& data) : before(data.Tenants.begin(), data.Tenants.end()) {
        for (const auto& tenant : data.Tenants) shares += tenant.Stocks;
        sold = std::max(0, data.GetStocks());
    }
    // Checks that each tenant's money has fallen by the price of all purchases. The price of shares isn't recorded, so
    // tenants who bought some may have less.
    void Check(const Campaign::CampaignData& data) const {
        int now = 0;
        for (size_t i = 0; i < before.size(); ++i) {
            const auto& was = before[i];
            const auto& is = data.Tenants[i];
            now += is.Stocks;
            INFO(is.Name << " had " << was.Money() << ", has " << is.Money());
            REQUIRE(is.HasEstate());
            int missing = was.Money() - is.Money() - data.Estates[static_cast<size_t>(is.CurrentEstateID)].Price;
            for (const auto& name : is.OwnedUpgrades) {
                if (!was.OwnsUpgrade(name)) missing -= data.Campaign->FindUpgrade(name)->Price;
            }
            const bool hasShares = is.Stocks > was.Stocks;
            if (i == 0) {
                CHECK(AreGamesPaid(data, missing, hasShares));
            } else {
                CHECK((hasShares ? missing >= 0 : missing == 0));
            }
        }
        CHECK(now == shares + sold);
    }

private:
    // Returns whether the missing money matches the player's gains and losses in the saloon and on the artefact market.
    static bool AreGamesPaid(const Campaign::CampaignData& data, int missing, bool hasShares) {
        using Campaign::ArtifactOfferType;
        for (const auto& offer : data.ArtifactMarketOffers) {
            if (offer.Taken) missing -= offer.Type == ArtifactOfferType::Sell ? offer.Price : -offer.Price;
        }
        const auto area = static_cast<size_t>(data.GetCurrentAreaIndex());
        const int stake = data.DiceGamesPlayed > 0 ? data.Campaign->DiceGameCosts[area] : 0;
        const int cards = data.HigherLowerPlayed ? static_cast<int>(data.GetHigherLowerCost()) : 0;
        const int prize = data.HigherLowerPlayed ? static_cast<int>(data.GetHigherLowerPrize()) : 0;
        for (int back = 0; back <= 3 * data.DiceGamesPlayed; ++back) {  // winnings at dice are multiples of the stake
            for (const int won : {0, prize}) {
                const int lost = (data.DiceGamesPlayed - back) * stake + cards - won;
                if (hasShares ? missing >= lost : missing == lost) return true;
            }
        }
        return false;
    }

    std::vector<Campaign::TenantData> before;
    int shares = 0, sold = 0;
};

void CheckInterruptions(const char* campaign) {
    const unsigned seed = ReadSeed(2, "SEED");
    const size_t provinces = TownGame(campaign).Data().Campaign->Areas.size();
    std::set<std::string> seen;
    for (unsigned area = 0; area < provinces; ++area) {
        INFO("province " << area << ", seed " << seed);
        Busy busy(campaign, static_cast<int>(area), seed + area);
        const Purse purse(busy.App);
        const Ledger ledger(busy.Data());
        busy.SpendYear();
        ledger.Check(busy.Data());
        for (const auto& [screen, moment] : busy.GetScreens()) seen.insert(screen);
    }
    CHECK(seen.size() >= 6);  // screens for profits, land, shares, cards, dice and tips; sometimes more
}

}  // namespace

// The environment variable SEED changes the moments at which the player is interrupted.
TEST_CASE("interruptions at any moment lose no money or progress in gushmere") { CheckInterruptions("gushmere"); }
TEST_CASE("interruptions at any moment lose no money or progress in vantrel") { CheckInterruptions("vantrel"); }
TEST_CASE("interruptions at any moment lose no money or progress in underground") { CheckInterruptions("underground"); }
