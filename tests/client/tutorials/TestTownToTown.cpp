#include <map>
#include <set>

#include "client/town/street/TownEnd.hpp"
#include "client/tutorials/town/TownMessages.hpp"
#include "tests/client/tutorials/Listener.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Plays a campaign with given results for all levels. In town, confirms each message and checks whether the campaign
// can continue.
struct Traveller : Listener {
    Traveller(const std::string& campaign, bool wins) : Listener(campaign), wins(wins) {
        for (const TownMessage& message : MessagesOf(*Data().Campaign)) {
            const std::string text = Localization::GetString(message.Text);
            keys.emplace(text.substr(0, text.find("@{")), &message);
        }
    }

    std::set<std::string> Heard;

    void Travel() {
        if (Data().Campaign->Name == "gushmere") {
            Gushmere::Client::SetBool("Settings.ShowTutorials", true);
            Campaigns.CampaignSave->TutorialData.IsInitialTutorial = true;
            Visit();
            Gushmere::Client::SetBool("Settings.ShowTutorials", false);
        }
        Visit();
        while (!Data().IsEndGame()) {
            if (Data().ReadyToPlayDeepMode()) {
                Dive();
                Visit();
            }
            if (!Player().HasEstate()) TakeLand();
            SellStocks();
            Finish({});
            Visit();
        }
        for (int round = 0; round < 4 && !Data().PlayerWon() && !Data().PlayerLost(); ++round) {
            SellStocks();
            Visit();
        }
        if (wins && Data().Campaign->ShouldGiftBonusIslandWhenWon) {
            Data().BonusIslandPlayed = true;
            Visit();
        }
        CHECK(Data().GameOver() == !(wins && !Data().BonusIslandPlayed));
        CHECK(Street().end->sign->IsActive());
        const bool isBelow = Data().Campaign->Story.Value == "underground";
        if (isBelow) CHECK(Player().Dynamites == 3);  // the player must get the gift of dynamite only once
        if (isBelow && wins) {
            const Engine::Node &street = *Street().streetRoot->Find("street"), &shed = *street.Find("balloon");
            const float sky = street.Find("sky")->GetWorldPosition().Y;
            CHECK(shed.Find("balloon")->GetWorldPosition().Y > 0.9f * sky);  // the balloon has flown away
        }
        CHECK(GetLines() == "");
    }

private:
    // Opens the town and confirms all messages. Interrupts the game during some of them.
    void Visit() {
        Campaigns.SaveCurrentCampaign(false);
        Scenes.HandOver.Town.IsSameVisit = false;
        OpenTown();
        told.clear();
        wasInterrupted = false;
        Listen();
        CheckDoors();
    }
    void Listen() {
        for (int silence = 0, waited = 0; silence < 8;) {
            INFO("waits in year " << Data().Occasion);
            REQUIRE(++waited < 500);
            if (Street().GetOpenScreen()) {
                CHECK_FALSE(Street().guyManager->IsPanelOpen());
                if (!Player().HasEstate() && Street().GetOpenScreen()->GetNode().GetId() == "land") TakeLand();
                Street().GetOpenScreen()->Close();
                Hand.Step(2);
            } else if (Street().guyManager->IsPanelOpen()) {
                Note(Street().guyManager->guyPanel->Dialog->Text);
                if (++speeches % 7 || Data().IsEndGame() || std::exchange(wasInterrupted, true)) {
                    Answer();
                } else {
                    Interrupt();
                }
                silence = 0;
            } else if (Street().IsCalm()) {
                Hand.Wait(0.5f);
                ++silence;
            } else {
                Hand.Wait(0.5f);
                if (Street().activePanel != BuildingType::NONE) Street().BuildingClicked(BuildingType::NONE);
            }
        }
    }
    void Note(const std::string& words) {
        for (const auto& [text, message] : keys) {
            if (!words.starts_with(text)) continue;
            Heard.insert(message->Text);
            CHECK_MESSAGE((told.insert(words).second || message->Then == Sequel::Reminder), "said twice: " << words);
        }
    }
    void CheckDoors() {
        for (const auto& [type, name, kind, thanks] : Gushmere::Campaign::TownBuildings) {
            const auto* building = Street().FindBuilding(type);
            if (!building || !building->IsConstructed() || type == BuildingType::UNDERGROUND) continue;
            CAPTURE(name);
            const bool isHere = type == BuildingType::TOWNHALL || !TownState::Now()->AwaitsTrain();
            CHECK(Street().BuildingClicked(type) == isHere);
            Street().BuildingClicked(BuildingType::NONE);
            // Some messages bring a second speaker, who is dismissed as well.
            Street().guyManager->EmptyQueueAndClosePanel();
        }
    }
    // Simulates a crash during a message: loads the saved campaign again.
    void Interrupt() {
        REQUIRE(Campaigns.LoadCampaign("mine"));
        Scenes.HandOver.Town.IsSameVisit = false;
        OpenTown();
        told.clear();
    }

    void TakeLand() {
        auto tenant = Data().Tenants.begin();
        for (const auto& estate : Data().Estates) {
            if (tenant == Data().Tenants.end()) break;
            if (!estate.Played() && estate.Province == Data().CurrentProvince())
                (tenant++)->CurrentEstateID = estate.ID;
        }
        Street().EnterTown();
        Listen();
    }
    void SellStocks() {
        if (Data().GetStocks() > 0) Data().HandleStockAuctionWinner(Data().Tenants[wins ? 0 : 1], 1000);
    }
    void Finish(Gushmere::Campaign::LevelResult result) {
        result.Profit = 9000;
        result.RemainingDynamite = Player().Dynamites;
        Data().FinishLevel(result);
        Scenes.HandOver.Town.HasPlayed = true;
    }
    void Dive() {
        const LevelConfig rules = Data().CreateDeepModeLevelConfig(Player());
        Gushmere::Campaign::LevelResult result;
        result.DeepModeConfig = &rules;
        result.DepthReached = Fix32(wins ? 9000 : 10);
        Finish(result);
    }

    const bool wins;
    int speeches = 0;
    bool wasInterrupted = false;                     // the game is interrupted at most once per visit
    std::map<std::string, const TownMessage*> keys;  // maps the beginning of each message's text to the message
    std::set<std::string> told;                      // the messages that were shown during this visit
};

}  // namespace

TEST_CASE("In every town all speeches are heard once, none behind a screen, and all doors open afterwards") {
    std::set<std::string> heard;
    struct Run {
        std::string Campaign;
        bool Wins;
    };
    for (const auto& [campaign, wins] : {Run{"gushmere", true},
                                         {"gushmere", false},
                                         {"gushmere_expert", true},
                                         {"vantrel", true},
                                         {"vantrel_expert", false},
                                         {"underground", true},
                                         {"underground_expert", false}}) {
        CAPTURE(campaign);
        CAPTURE(wins);
        Traveller traveller(campaign, wins);
        traveller.Travel();
        heard.merge(traveller.Heard);
    }
    for (const auto* messages : {&GetGushmereMessages(), &GetVantrelMessages(), &GetUndergroundMessages()}) {
        for (const TownMessage& message : *messages) {
            // This message only appears in older campaigns of forty years, which have no shares for sale when the
            // desert begins.
            if (message.Text == std::string_view("introduce_area2start_mayor_area2")) continue;
            // The messages that no more land is available don't appear in this test, because a tenant owns more than
            // half of the town before that year.
            if (message.Text.starts_with("introduce_land_ends")) continue;
            if (message.Text.starts_with("fest_")) continue;  // these messages only appear at the Drillfest
            CHECK_MESSAGE(heard.contains(message.Text), message.Text);
        }
    }
}
