#include "base/Files.hpp"
#include "client/app/TimeManager.hpp"
#include "client/menus/hub/PrivateCampaign.hpp"
#include "client/screens/stocks/StockOfferInput.hpp"
#include "core/campaign/TownBuildings.hpp"
#include "tests/client/journeys/Evening.hpp"
#include "tests/core/multiplayer/Game.hpp"
#include "tests/server/ServerProcess.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

// Simulates a player who interrupts each level in the middle of the year, alternately by closing the game and by a
// simulated power failure. In town, the player visits each building once a year.
struct Wanderer : Guest {
    using Guest::Guest;

    // ---- During levels
    virtual void BeginYear(Level&) {}
    virtual const char* GetStyle() { return "sound"; }
    bool IsEven() { return Year() % 2 == 0; }

    bool PlayLand() override {
        Level& level = *LevelScript::Of(*App.FindScene("level")).level;
        if (level.Data().Done) return false;
        const std::string year = std::to_string(Year());
        if (!HasWritten("left in " + year)) {
            BeginYear(level);
            PlayOn(level);
            Write("left in " + year);
            Write("state " + year + " " + Describe(level));
            if (IsEven() == (Name == "Ada")) throw ClosesGame{};
            ::kill(::getpid(), SIGKILL);
        }
        Write((HasWritten("state " + year + " " + Describe(level)) ? "went on in " : "lost something in ") + year);
        ++Levels;
        PlayLevel(level, *FindPlayStyle(GetStyle()));
        Hand.Wait(1);
        return true;
    }
    // Describes what the player did and roughly when.
    static std::string Describe(const Level& level) {
        constexpr int Moment = 1000;
        return std::to_string(level.Replay->Commands.size()) + " " + std::to_string(level.Data().CurrentTick / Moment);
    }
    void PlayOn(Level& level) {
        constexpr int Deeds = 4;  // the most actions per visit, since waiting for more could take the whole year
        ScriptedPlayer player(level, *FindPlayStyle(GetStyle()));
        while (!level.Data().Done && level.CurrentTime() < level.Config().LevelDuration / Fix32(3)) {
            if (player.Actions() < Deeds) player.Play();
            level.DoTick();
        }
        Expect(!level.Data().Done, "leave a year that is over already");
        const auto pause = TimeManager::Of(*App.FindScene("level")).Hold();
        Hand.Wait(10);  // long enough for the game's next background save
        FinishSaving();
    }

    // ---- In town
    bool DoExtraAction() override {
        if (!IsIn("town") || touredIn == Year() || !Street().IsCalm() || !Data().ActivePlayer().HasEstate()) {
            return false;
        }
        touredIn = Year();
        const auto visit = [&](bool isHall) {  // the town hall comes last, since it opens a screen of its own
            for (const Campaign::TownBuilding& one : Campaign::TownBuildings) {
                auto* building = Street().FindBuilding(one.Type);
                const bool isOpen = building && building->IsConstructed() && Street().IsCalm();
                if (isOpen && (one.Kind == Campaign::BuildingKind::TownHall) == isHall) Visit(*building, one);
            }
        };
        visit(false);
        visit(true);
        return true;
    }
    void Visit(MainStreetBuilding& building, const Campaign::TownBuilding& one) {
        constexpr int Spare = 6000;
        Touch(building);
        Hand.Wait(1.5f);
        const auto buttons = GetButtons();
        const bool isHall = one.Kind == Campaign::BuildingKind::TownHall;
        // In the town hall, chooses the report about the last year or the one about all years.
        const std::string place = isHall && IsEven() ? "/1/button" : "/0/button";
        const auto ticket =
            std::ranges::find_if(buttons, [&](auto* one) { return one->GetNode().GetPath().ends_with(place); });
        if (ticket != buttons.end()) {
            Touch(**ticket);
            const bool isBank = one.Kind == Campaign::BuildingKind::Bank;
            const bool mayBuy = isHall || (!isBank && Data().ActivePlayer().Money() > Spare);
            if (isBank ? PressAny({"plus"}) && PressAny({"loanButton"}) : mayBuy && PressAny({"confirmButton"})) {
                Write(std::string("did business in the ") + one.Name);
            }
        }
        PressAny({"exitButton"});
        Hand.Wait(1);
    }

private:
    int touredIn = 0;
};

// Simulates one of two friends who play together. They buy shares alternately, so that nobody wins early.
struct Friend : Wanderer {
    using Wanderer::Wanderer;

    // Lets Ada invite Bob. She needs his user number for this.
    void JoinGame() override {
        if (Name == "Ada") {
            int guest = 0;
            Expect(Until([&] {
                       std::ifstream diary(Party.GetLogPath("Bob"));
                       std::string word;
                       return diary >> word >> guest && word == "user";
                   }),
                   "find his friend");
            PrivateCampaign wish;
            wish.EnableAI = false;
            Get(Server.Ask(Endpoints::MakePrivateRoom, {}, wish.ToRequest({guest})));
            return WaitFor([&] { return !Get(Server.Ask(Endpoints::GetActiveCampaigns)).empty(); });
        }
        std::vector<Models::RoomInvitesResponse::LobbyInfo> invites;
        WaitFor([&] { return !(invites = Get(Server.Ask(Endpoints::GetRoomInvites)).Lobbies).empty(); });
        Get(Server.Ask(Endpoints::AcceptInvite, {{"lobby", std::to_string(invites.at(0).ID)}}));
    }
    template <class Test>
    void WaitFor(Test test) {
        constexpr int Most = 3000;  // one minute, in steps of 20 ms
        for (int i = 0; !test(); ++i) {
            Expect(i < Most, "meet his friend");
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
    }

    bool PlayScreen(TownScreen& screen) override {
        const auto offers = screen.GetNode().GetAllBelow<StockOfferInput>();
        const bool isAsked = !offers.empty() && offers.front()->GetNode().IsActiveInScene();
        if (!isAsked) return Guest::PlayScreen(screen);
        if (offers.front()->submissionButton->Interactable) return PressAny({"submissionButton"});
        Touch(*offers.front()->offerField);
        const int wish = IsEven() == (Name == "Ada") ? 1 : 700;
        Hand.Type(std::to_string(std::min(wish, StockOffer::GetMaxOffer(Data()))));
        return true;
    }
};

// Simulates a player who deliberately loses money in some years. After the first such year, the player only does this
// with enough money in reserve, because three years in debt mean bankruptcy.
struct UnluckyFriend : Friend {
    using Friend::Friend;
    bool IsBadYear() {
        constexpr int Reserve = 10'000;
        return Year() % 4 == 2 && (Year() == 2 || Data().ActivePlayer().Money() > Reserve);
    }
    const char* GetStyle() override { return IsBadYear() ? "idle" : "sound"; }
    void BeginYear(Level& level) override {
        for (int place = -1; IsBadYear() && place <= 1; ++place) level.BuyRig(Fix32(300 * place));
    }
};

// Simulates a player who competes only with AIs, on the internal server. This server stops when the game is closed.
struct Hermit : Wanderer {
    using Wanderer::Wanderer;
    void JoinGame() override { Get(Server.Ask(Endpoints::FindRoom)); }
    bool DoExtraAction() override {
        // Waits for all answers. Otherwise the player would act too early, because the game's clock runs faster than
        // real time.
        Expect(Until([&] { return Server.RequestCount == 0; }), "get an answer");
        return Wanderer::DoExtraAction();
    }
};

void CheckDiary(const Party& party, const std::string& name, int years) {
    const std::string diary = Base::ReadText(party.GetLogPath(name));
    INFO(name << "\n" << diary);
    for (int year = 1; year <= years; ++year) {
        CHECK(diary.find("went on in " + std::to_string(year) + "\n") != std::string::npos);
    }
    // The saloon isn't in this list, since it may have no offer.
    for (const char* place : {"bank", "stable", "workshop", "townhall"}) {
        CAPTURE(place);
        CHECK(diary.find(std::string("did business in the ") + place) != std::string::npos);
    }
    CHECK(diary.find("end, ranks") != std::string::npos);
}

Party Invite(const char* name) {
    const auto folder = fs::temp_directory_path() / ("gushmere-" + std::string(name) + std::to_string(::getpid()));
    fs::remove_all(folder);
    fs::create_directories(folder);
    return {folder, "", "", "sqlite3:" + folder.string() + "/server.db"};
}

}  // namespace

TEST_CASE("two friends, one of them with losses, finish a campaign, and each leaves a level in every year") {
    Party party = Invite("friends");
    std::ofstream(party.Folder + "/settings.json") << R"({"LoginsPerMinute": 1000, "AccountsPerMinute": 1000})";
    Testing::ServerProcess server(party.Folder, party.Database, Testing::FindFreePort());
    server.Start();
    party.Server = server.Address();
    RunPlayers(party, {{"Ada", Send<Friend>}, {"Bob", Send<UnluckyFriend>}}, {"Ada", "Bob"});

    const Multiplayer::MpCampaign campaign = ReadCampaign(party);
    // The weaker of the two players is knocked out before the last year, so there is one level fewer.
    const int years = campaign.Campaign->GetMaxOccasions() - 1;
    CHECK(campaign.EndDate != DateTime());
    for (const auto& player : campaign.CampaignPlayers) {
        CAPTURE(player.PlayerID);
        CHECK(std::ssize(player.LevelReplays) == years);
        CHECK(player.AfkOnOccasions.empty());
        CHECK(player.Money == Testing::ComputeRecordedMoney(campaign, player));
    }
    CHECK(campaign.CampaignPlayers.at(1).LevelProfits.at(2) < 0);
    for (const char* name : {"Ada", "Bob"}) CheckDiary(party, name, years);
    fs::remove_all(party.Folder);
}

TEST_CASE("alone, an online campaign survives a restart in the middle of every year") {
    Party party = Invite("hermit");
    party.Server = Gushmere::Server::InsideAddress;
    party.Database = "sqlite3:" + party.Folder + "/Ada/server/server.db";
    RunPlayers(party, {{"Ada", Send<Hermit>}}, {"Ada"});
    const Multiplayer::MpCampaign campaign = ReadCampaign(party);
    const auto& player = campaign.CampaignPlayers.at(0);
    CHECK(campaign.EndDate != DateTime());
    CHECK(player.Money == Testing::ComputeRecordedMoney(campaign, player));
    CHECK(player.AfkOnOccasions.empty());
    CheckDiary(party, "Ada", static_cast<int>(std::ssize(player.LevelReplays)));
    fs::remove_all(party.Folder);
}

}  // namespace Gushmere::Client
