/*
 * Takes pictures of the farewell at the end of an online campaign, once for four players and once
 * for two. One performance is played through from start to end, and the pictures are taken at
 * fixed moments on the way.
 */
#include "client/mpcampaign/cinematic/EndGameCinematics.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/mpcampaign/EndOfCampaign.hpp"

using namespace Gushmere::Client;

namespace {

void PlayFarewell(Gallery::Stage& stage, int players) {
    // The times count from the start of the performance and must ascend, as the loop below waits
    // for the difference between neighbours.
    constexpr std::pair<const char*, float> Moments[]{
        {"train", 6}, {"all", 12.5f}, {"credits", 32}, {"dusk", 64}, {"night", 121}};
    const std::string ending = "_" + std::to_string(players);
    // A performance takes 121 seconds, so it's skipped unless at least one of its pictures, such
    // as train_4, is wanted.
    if (!std::ranges::any_of(Moments, [&](const auto& one) { return stage.IsWanted(one.first + ending); })) return;
    stage.Clear();
    Gallery::OnlineCampaign game(9);
    for (const auto& [user, look] : {std::pair{Gallery::OnlineCampaign::Self, 4}, {8, 3}, {9, 2}}) {
        CosmeticsManager::Instance()->SetCosmeticIds(user, {look, 12 + look});
    }
    stage.OpenCanvas()
        .AddTemplate<EndGameCinematics>("mpcampaign/cinematic")
        .Show(Gallery::MakeEndOfCampaign(game, players));
    float now = 0;
    for (const auto& [name, seconds] : Moments) {
        // The exchange returns the previous moment while storing the new one. The waits are
        // therefore 6, 6.5, 19.5, 32 and 57 seconds.
        stage.Hand.Wait(seconds - std::exchange(now, seconds));
        stage.Save(name + ending);
    }
}

}  // namespace

PICTURES(cinematic) {
    PlayFarewell(stage, 4);
    PlayFarewell(stage, 2);
}
