#include <algorithm>
#include <array>
#include <functional>
#include <set>

#include "client/campaign/TownState.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/StreetSounds.hpp"
#include "client/town/street/TownEnd.hpp"
#include "engine/maths/Random.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/tutorials/Listener.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Simulates a player who returns from the last land of a campaign. Somebody already owns more than half of the town, or
// will after the last sale.
struct Veteran : Listener {
    Veteran(const std::string& campaign, int own, int rival, int money = 50000) : Listener(campaign) {
        Settings::ShowProfitsPanel.Set(false);
        Data().Occasion = Data().Campaign->GetMaxOccasions();
        Player().Stocks = own;
        Data().Tenants[1].Stocks = rival;
        Player().SetMoney(money);
    }
    void ComeHome() {
        Data().FinishLevel({});
        Scenes.HandOver.Town.HasPlayed = true;
        OpenTown();
    }
    bool IsHeard(const std::string& tune) { return Street().sounds->GetPlaying() == tune; }
    std::string ReadSign() {
        Engine::Node& sign = *Street().end->sign;
        return sign.IsActive() ? sign.Find("words")->Require<Engine::Label>().Text : "";
    }
    std::vector<std::string> FinishSpeeches() {
        std::vector<std::string> said;
        for (std::string words = Hear(); !words.empty() && said.size() < 20; words = Hear()) {
            said.push_back(words);
            Hand.Wait(0.5f);
            Hand.Type(Engine::Key::Return);
            Hand.Step(3);
        }
        return said;
    }
};

template <class List>
bool Holds(const List& said, std::string_view words) {
    return std::ranges::any_of(said, [&](const std::string& one) { return one.find(words) != std::string::npos; });
}

}  // namespace

TEST_CASE("A campaign's end begins with its animation and music; then people speak, and Return confirms them") {
    struct End {
        const char* Campaign;
        int Own, Rival;
        const char *Tune, *Sign, *First;
    };
    for (const auto& [campaign, own, rival, tune, sign, first] :
         {End{"gushmere", 60, 20, "music/victory", "The town is yours!", "narrative_endgame_winner_human"},
          {"vantrel", 60, 20, "music/victory", "The town is yours!", "narrative_endgame_dlc_winner_human"},
          {"underground", 60, 20, "music/victory", "The town is yours!", "narrative_endgame_underground_winner_human"},
          {"vantrel", 20, 60, "music/defeat", "Game over", "narrative_endgame_dlc_lost_human"}}) {
        CAPTURE(campaign);
        CAPTURE(own);
        Veteran game(campaign, own, rival);
        game.ComeHome();
        game.Hand.Wait(0.5f);
        CHECK(game.IsHeard(tune));
        CHECK(game.ReadSign().starts_with(sign));
        CHECK_FALSE(game.Street().guyManager->IsPanelOpen());
        const auto said = game.FinishSpeeches();
        REQUIRE_FALSE(said.empty());
        CHECK(said.front() == Localization::GetString(first));
        CHECK(game.ReadSign().starts_with(sign));
        CHECK_FALSE(game.IsHeard(tune));  // the tune plays once, then the town's usual music continues
        CHECK(game.GetLines() == "");
    }
}

TEST_CASE("The end waits until the profits over the street have closed") {
    Veteran game("gushmere", 60, 20);
    Settings::ShowProfitsPanel.Set(true);
    game.ComeHome();
    game.Hand.Wait(1);
    REQUIRE(game.Street().GetOpenScreen());
    CHECK_FALSE(game.IsHeard("music/victory"));
    game.Street().GetOpenScreen()->Close();
    game.Hand.Wait(0.5f);
    CHECK(game.IsHeard("music/victory"));
}

TEST_CASE("A player who has lost can restart the campaign or return to the menu") {
    Veteran game("underground", 20, 60);
    game.ComeHome();
    game.FinishSpeeches();
    game.Hand.Wait(1);
    game.Hand.Type(Engine::Key::Return);  // meant for one more speech
    game.Hand.Wait(0.5f);
    game.Hand.Type(Engine::Key::Return);
    game.Hand.Step(2);
    CHECK_FALSE(game.Street().GetJill()->IsPanelOpen());
    CHECK(game.Street().GetJill()->buildingPointer->IsActive());
    CHECK(game.Street().GetJill()->GetNode().Find("buildingName")->Require<Engine::Label>().Text == "Begin again");
    game.Hand.Click("beginAgain");
    game.Hand.Step(2);
    CHECK(game.Street().GetJill()->IsPanelOpen());
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Step(2);
    game.Hand.Click("toMenu");
    game.Hand.Wait(2);
    CHECK(game.App.FindScene("main_menu"));
}

TEST_CASE("A bankrupt player is also told who has won the town") {
    Veteran game("gushmere", 10, 60, -5000);
    game.Data().BankruptOccasions = game.Data().Campaign->MaxBankruptOccasions - 1;
    game.ComeHome();
    const auto said = game.FinishSpeeches();
    const std::string winner = Localization::GetString("guy_name_short_" + game.Data().Tenants[1].Name);
    CHECK(Holds(said, Localization::GetString("bankrupt_gameover")));
    CHECK(Holds(said, winner + " owns 60%"));
    CHECK_FALSE(Holds(said, Localization::GetString("bankrupt_warning")));
    CHECK(game.ReadSign().find(winner) != std::string::npos);
}

TEST_CASE("The bank tells a bankrupt player that it's over, and nobody advertises news any more") {
    Veteran game("gushmere", 10, 10, -5000);
    game.Data().Occasion = 5;  // next year, the mayor offers his tips
    game.Data().BankruptOccasions = game.Data().Campaign->MaxBankruptOccasions - 1;
    game.ComeHome();
    CHECK(game.FinishSpeeches() == std::vector{Localization::GetString("bankrupt_gameover")});
}

TEST_CASE("The mayor leads the winner to the island, also if they have left the town before") {
    Veteran game("gushmere", 60, 20);
    game.ComeHome();
    for (const bool isFirstVisit : {true, false}) {
        CAPTURE(isFirstVisit);
        CHECK(game.FinishSpeeches().back() == Localization::GetString("narrative_welcome_townhall_gift"));
        REQUIRE(game.Street().GetOpenScreen());
        game.Scenes.HandOver.Town = {};
        game.OpenTown();
    }
}

TEST_CASE("The train leaves a town that was won, and stays in a lost one") {
    for (const bool hasWon : {true, false}) {
        CAPTURE(hasWon);
        Veteran game("vantrel", hasWon ? 60 : 20, hasWon ? 20 : 60);
        game.ComeHome();
        game.FinishSpeeches();
        game.Scenes.HandOver.Town = {};
        game.OpenTown();
        CHECK(game.Street().streetRoot->Find("street/train")->IsActive() != hasWon);
        CHECK(game.Street().FindBuilding(BuildingType::BANK)->plate->IsActive() != hasWon);  // its owner has left, too
        // After a defeat, the wagon leads to a new campaign; after a victory, nowhere.
        CHECK(game.Street().GetJill()->buildingNametag->IsActive() != hasWon);
    }
}

TEST_CASE("A player without shares is eliminated when the land is used up, and doesn't bid any more") {
    Veteran game("gushmere", 0, 30);
    game.Data().Tenants[2].Stocks = 20;
    game.ComeHome();
    CHECK(Holds(game.FinishSpeeches(), "You’re out"));
    CHECK_FALSE(game.Street().GetOpenScreen());
    CHECK(game.Player().Stocks == 0);
}

TEST_CASE("A rival who gets the majority before the last year wins, and the bank doesn't mention further years") {
    Veteran game("gushmere", 10, 45, -5000);
    game.Data().Occasion = 20;
    game.Data().BankruptOccasions = 1;
    game.Data().LevelStocks[19] = 10;
    game.Scenes.HandOver.Town.IsSameVisit = true;
    game.Data().HandleStockAuctionWinner(game.Data().Tenants[1], 100);
    game.OpenTown();
    game.Street().guyManager->StartDequeue();
    const auto said = game.FinishSpeeches();
    CHECK(Holds(said, "more than half"));
    CHECK_FALSE(Holds(said, Localization::GetString("bankrupt_warning")));
    CHECK(game.ReadSign().find(Localization::GetString("guy_name_short_" + game.Data().Tenants[1].Name)) !=
          std::string::npos);
}

namespace {

// Simulates a player who clicks at random moments, and leaves and reopens the game at any point.
struct Impatient : Veteran {
    // If `winsEarly` is true, the player gets more than half of the town in the last year's auction. Otherwise, the
    // player only wins after two rivals have been knocked out.
    Impatient(const std::string& campaign, bool winsEarly, uint64_t seed) : Veteran(campaign, 30, 25), chance(seed) {
        Data().Tenants[2].Stocks = winsEarly ? 10 : 25;
        Data().Tenants[3].Stocks = winsEarly ? 10 : 20;
        Data().LevelStocks.back() = winsEarly ? 25 : 0;
    }

    void Win() {
        OpenTown();
        for (int i = 0; i < 400 && !Data().PlayerWon(); ++i) PressSomething();
        REQUIRE(Data().PlayerWon());
        for (int i = 0; i < 12; ++i) PressSomething();
        if (!Data().Campaign->ShouldGiftBonusIslandWhenWon) return;
        Data().BonusIslandPlayed = true;
        ComeBack();
        for (int i = 0; i < 12; ++i) PressSomething();
    }

    std::set<std::string> Read;  // all messages that the player has answered or had enough time to read

private:
    void PressSomething() {
        Note();
        const std::array<std::function<void()>, 6> deeds{
            [&] { Hand.Wait(chance.Range(0.f, 1.5f)); },
            [&] { Hand.Type(Engine::Key::Return); },
            [&] { Street().Visit(BuildingType::TOWNHALL); },
            [&] { Street().BuildingClicked(BuildingType::NONE); },
            [&] { BuyShares(); },
            [&] { LeaveForLand(); },
        };
        chance.Choose(deeds)();
        Hand.Step(chance.Range(1, 30));
        if (chance.Chance(0.05f)) ComeBack();
    }
    void Note() {
        if (Street().guyManager->IsPanelOpen()) Read.insert(Street().guyManager->guyPanel->Dialog->Text);
    }
    void BuyShares() {
        if (Street().IsCovered() || !TownState::Now()->IsDue(Due::Shares)) return;
        Street().OpenDueScreen(Due::Shares);
        if (!Street().GetOpenScreen()) return;
        Hand.Step(chance.Range(1, 30));
        if (chance.Chance(0.5f)) Data().HandleStockAuctionWinner(Player(), 100);
        Street().GetOpenScreen()->Close();
    }
    void LeaveForLand() {
        Street().GetJill()->DisplayPanel();
        if (Data().IsEndGame() || TownState::Now()->IsDue(Due::Shares)) return;
        Data().FinishLevel({});
        Scenes.HandOver.Town.HasPlayed = true;
        OpenTown();
    }
    void ComeBack() {
        Campaigns.SaveCurrentCampaign(false);
        REQUIRE(Campaigns.LoadCampaign("mine"));
        Scenes.HandOver.Town.IsSameVisit = false;
        OpenTown();
    }

    Engine::Random chance;
};

}  // namespace

TEST_CASE("With any clicks and interruptions, the winner sees the complete end: sign, farewells and expert mode") {
    const uint64_t first = ReadSeed(1);
    for (uint64_t seed = first; seed < first + 12; ++seed) {
        for (const char* campaign : {"gushmere", "vantrel", "underground_expert"}) {
            CAPTURE(campaign);
            CAPTURE(seed);
            Impatient game(campaign, seed % 2 == 0, seed);
            game.Win();
            game.Street().BuildingClicked(BuildingType::NONE);  // dismisses the last speaker
            for (const std::string& words : game.FinishSpeeches()) game.Read.insert(words);
            game.Hand.Wait(1);
            CHECK(game.ReadSign().starts_with("The town is yours!"));
            const CampaignKind& kind = CampaignKind::Now();
            const GlobalProgress& progress = SavefileHelper::Instance()->Progress();
            CHECK(progress.*(game.Campaigns.IsExpert() ? kind.IsExpertWon : kind.IsWon));
            for (const TownMessage& message : MessagesOf(*game.Data().Campaign)) {
                const bool isFarewell = message.When == TownMoment::Won || message.Text.ends_with("_winner");
                if (!isFarewell || !message.If(*TownState::Now())) continue;
                const std::string words = Localization::GetString(message.Text);
                CHECK_MESSAGE(Holds(game.Read, words.substr(0, words.find("@{"))), message.Text);
            }
            CHECK(game.Data().EndGameEvents.empty());
            CHECK(game.GetLines() == "");
        }
    }
}
