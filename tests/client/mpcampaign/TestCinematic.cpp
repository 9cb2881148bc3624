#include "client/foundation/texts/Localization.hpp"
#include "client/mpcampaign/cinematic/EndGameCinematics.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/text/RichText.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/OnlineGame.hpp"
#include "tools/gallery/game/mpcampaign/EndOfCampaign.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
using Multiplayer::Models::EndGameStats;

namespace {

const CreditsRow& FindRow(const std::vector<CreditsRow>& rows, const std::string& label) {
    const auto found = std::ranges::find(rows, Localization::GetString("credits_header_" + label), &CreditsRow::Title);
    REQUIRE(found != rows.end());
    return *found;
}

EndGameCinematics& OpenFarewell(OnlineGame& game, const EndGameStats& stats) {
    auto& screen = dynamic_cast<EndGameCinematics&>(game.Street().OpenScreen("mpcampaign/cinematic"));
    screen.Show(stats);
    return screen;
}

}  // namespace

TEST_CASE("The credits mention all players, even if an AI with few statistics has won") {
    OnlineGame game(9);
    EndGameStats stats;  // the winner, seat 2, is an AI
    const auto add = [&](int seat, std::vector<Multiplayer::Models::CampaignStat> numbers) {
        const auto& info = game.Campaign.Info(seat);
        stats.playerStats.push_back(
            {info.UserID, info.PlayerID, int(stats.playerStats.size()) + 1, info.TenantName, std::move(numbers)});
    };
    add(2, {{"total_profit", 16'777'217}});  // a number that exceeds the precision of a float
    add(0, {{"total_profit", -1250}, {"average_oil_price", 11.375}, {"sold_oil", 1}, {"no_such_number", 5}});
    add(1, {{"total_profit", 900}, {"sold_oil", 2300}});
    add(3, {});
    const auto rows = MakeCredits(stats);
    REQUIRE(rows.size() == 3);
    const std::string bot = Localization::GetString("guy_name_short_" + game.Campaign.Info(2).TenantName);
    const CreditsRow profit = FindRow(rows, "total_profit");
    CHECK(profit.Names == std::vector<std::string>{bot, Engine::PlainText("Bo"), Engine::PlainText("Ada")});
    CHECK(profit.Stats == std::vector<std::string>{"¥16'777'217", "¥900", "-¥1'250"});
    CHECK(FindRow(rows, "average_oil_price").Stats[0] == "¥11.37 a barrel");
    CHECK(FindRow(rows, "sold_oil").Stats == std::vector<std::string>{"2'300 barrels", "1 barrel", "–"});
    CHECK(FindRow(rows, "sold_oil").Names ==
          std::vector<std::string>{Engine::PlainText("Bo"), Engine::PlainText("Ada"), bot});
}

TEST_CASE("Every statistic of a campaign has a text in the credits") {
    OnlineGame game(9);
    const auto stats = Gallery::MakeEndOfCampaign(game.Campaign, 2);
    CHECK(MakeCredits(stats).size() == 15);
}

TEST_CASE("The farewell lasts as long as its music, also without an audio device") {
    OnlineGame game(9);
    game.Campaign.Recaps().clear();
    Engine::Node& canvas = game.App.OpenEmptyScene("town").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    const Engine::Handle<EndGameCinematics> farewell = canvas.AddTemplate<EndGameCinematics>("mpcampaign/cinematic");
    farewell->Show(Gallery::MakeEndOfCampaign(game.Campaign, 2));
    const float tune = game.App.Audio.GetSound("music/sunset_ride")->Seconds;
    game.Hand.Wait(tune - 5);
    CHECK(farewell);
    game.Hand.Wait(30);
    CHECK(!farewell);
}

TEST_CASE("The farewell can be skipped with a click") {
    OnlineGame game(9);
    game.Campaign.Recaps().clear();
    game.OpenTown();
    OpenFarewell(game, Gallery::MakeEndOfCampaign(game.Campaign, 4));
    game.Hand.Wait(3);
    game.Hand.Click("skipButton");
    game.Hand.Wait(1);
    // The game has returned to the lobby without showing the recap.
    CHECK(game.App.FindScene(SceneSwitcher::TownSceneName) == nullptr);
}
