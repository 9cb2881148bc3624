#include "client/menus/people/PlayerProfile.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/ChallengeTexts.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(PlayerProfile);

template <class Request, class Answer, class Use>
void PlayerProfile::Ask(const Multiplayer::Endpoint<Request, Answer>& endpoint,
                        const Multiplayer::Parameters& parameters, Use use) {
    const auto ifShown = IfUnchanged(visits);
    ++waiting;
    MultiplayerManager::Instance()
        ->Ask(endpoint, parameters)
        .Then(this, ifShown(use))
        .Catch(this, ifShown([](const std::exception& error) { NoConnectionPopup::ShowIfNetworkError(error); }))
        .Finally(this, ifShown([this] { loadingIndicator->SetActive(--waiting > 0); }));
}

void PlayerProfile::ShowPlayer(int shownID, const std::string& shownName) {
    Base::Log("PlayerProfile").Info("ShowPlayerInfo({0})", shownID);
    ++visits;
    waiting = 0;
    userID = shownID;
    userName = shownName;
    usernameText->Text = userName;
    friendCodeText->Text.clear();
    ShowRelationship(Relationship::Stranger);
    copyFriendCodeButton->Interactable = sendFriendRequestButton->Interactable = false;
    const int ownID = MultiplayerManager::Instance()->Session.UserID;
    sendFriendRequestButton->GetNode().SetActive(userID != ownID);
    nameEditor->SetActive(userID == ownID);
    playerPortrait->UpdateCosmetics(userID);
    SetCampaignWins({}, false);
    weeklyEntries->Show(0, {});
    noEntries->SetActive(false);
    loadingIndicator->SetActive(true);

    const std::string id = std::to_string(userID);
    Ask(Endpoints::FindUser, {{"id", id}}, [this](const Models::FindUser& user) {
        if (!user.DisplayName.empty()) usernameText->Text = userName = user.DisplayName;
        friendCodeText->Text = user.FriendCode;
        copyFriendCodeButton->Interactable = true;
    });
    Ask(Endpoints::GetUserStats, {{"id", id}}, [this](const auto& stats) { SetCampaignWins(stats); });
    Ask(Endpoints::GetTopUserScores, {{"id", id}, {"count", std::to_string(EntryCount)}},
        [this](const Models::UserRankedChallengeScores& answer) { SetChallengeScores(answer.RankedChallengeScores); });
    if (userID == ownID) return;
    const auto askWhether = [this](const auto& endpoint, Relationship found) {
        Ask(endpoint, {}, [this, found](const auto& people) {
            const bool isListed = std::ranges::any_of(people, [this](const auto& one) { return one.UserID == userID; });
            if (isListed) ShowRelationship(found);
            // If the user isn't in the list of friends, shows the relationship that was found in an earlier list.
            if (found == Relationship::Friend && !isListed) ShowRelationship(relationship);
        });
    };
    askWhether(Endpoints::GetOpenIncommingRequests, Relationship::AsksPlayer);
    askWhether(Endpoints::GetOpenOutgoingRequests, Relationship::AskedByPlayer);
    askWhether(Endpoints::GetFriends, Relationship::Friend);
}

void PlayerProfile::ShowRelationship(Relationship shown) {
    constexpr const char* Texts[]{"friend_accept", "friend_sent", "friendcode_friend", "friend_add"};
    relationship = shown;
    friendRequestText->Text = Localization::GetString(Texts[static_cast<int>(relationship)]);
    sendFriendRequestButton->Interactable =
        relationship == Relationship::AsksPlayer || relationship == Relationship::Stranger;
}

// Shows the player's victories. Until the statistics have arrived, dashes are shown instead of zeros.
void PlayerProfile::SetCampaignWins(const Models::GetUserStats& answer, bool isKnown) {
    const auto find = [&](const char* label) {
        const auto found = std::ranges::find(answer.Stats, label, &Models::GetUserStats::Stat::Label);
        constexpr double Most = 1e9;
        return found == answer.Stats.end() ? 0 : static_cast<int>(std::clamp(found->Value + 0.5, 0.0, Most));
    };
    const auto times = [&](const char* label) -> std::string {
        if (!isKnown) return "–";
        return Localization::GetString("profilemenu_wins_times", {"amount", std::to_string(find(label))});
    };
    constexpr const char* Places[] = {"campaign_first_total", "campaign_second_total", "campaign_third_total"};
    for (size_t i = 0; i < std::min(std::size(Places), campaignWinTexts.size()); ++i) {
        campaignWinTexts[i]->Text = times(Places[i]);
    }
    singleGameWinsText->Text = times("single_games_won");
    const std::string played = std::to_string(find("single_games_played"));
    singleGamesPlayedText->Text =
        isKnown ? Localization::GetString("profilemenu_games_played", {"amount", played}) : "";
}

void PlayerProfile::SetChallengeScores(const std::vector<Models::RankedChallengeScore>& scores) {
    noEntries->SetActive(scores.empty());
    weeklyEntries->Show(
        std::min(scores.size(), static_cast<size_t>(EntryCount)), [this, scores](Engine::ListRow& row, size_t i) {
            const auto& score = scores[i];
            row.Get<Engine::Image>("areaImage").ShowSprite("area/" + score.Province);
            row.Get<Engine::Label>("rankText").Text =
                Localization::GetString("profilemenu_rank", {"rank", std::to_string(score.Position)});
            const ReplayInfo dates = DescribeChallenge(userName, score.startDate(), score.endDate());
            row.Get<Engine::Label>("dateText").Text =
                ReplayInfo::FormatDay(dates.challengeStartTime) + (dates.LastsOneDay() ? "" : "–" + dates.GetLastDay());
            row.Get<Engine::Label>("indexText").Text = std::to_string(i + 1);
            row.Get<Engine::Label>("moneyText").Text = FormatChallengeScore(score.Province, score.Money, score.Depth);
            row.Listen(row.Get<Engine::Button>("replay").Clicked, [this, score] { StartRoutine(OpenReplay(score)); });
        });
}

void PlayerProfile::SendFriendRequest() {
    sendFriendRequestButton->Interactable = false;
    const bool accepts = relationship == Relationship::AsksPlayer;
    MultiplayerManager::Instance()
        ->Ask(accepts ? Endpoints::AcceptFriendRequest : Endpoints::MakeFriendRequest,
              {{"friend", std::to_string(userID)}})
        .Then(this,
              [this, accepts, visit = visits] {
                  if (visit == visits) ShowRelationship(accepts ? Relationship::Friend : Relationship::AskedByPlayer);
              })
        .Catch(this, [this, visit = visits](const std::exception& error) {
            if (visit == visits) sendFriendRequestButton->Interactable = true;
            DisplayRefusal(error);
        });
}

// Requests and opens a recording, unless the player leaves the profile first.
Engine::Routine PlayerProfile::OpenReplay(Models::RankedChallengeScore score) {
    const bool isInTown = GetScene().GetName() == SceneSwitcher::TownSceneName;
    PreReplayMenuState place = Board.value_or(PreReplayMenuState{});
    place.type = MenuReplayState::PROFILE_MENU;
    place.profileUserID = userID;
    place.profileUserName = userName;
    place.profileMenuOpenedFrom = Board      ? ProfileMenuOpenedFrom::LEADERBOARD
                                  : isInTown ? ProfileMenuOpenedFrom::MP_TOWN
                                             : ProfileMenuOpenedFrom::MP_MENU;
    try {
        auto asked = MultiplayerManager::Instance()->Ask(
            Endpoints::GetChallengeReplay,
            {{"challenge", std::to_string(score.ChallengeID)}, {"user", std::to_string(userID)}});
        const Models::GetChallengeReplay replay = co_await asked;
        if (userID != place.profileUserID) co_return;  // the page shows another player by now
        SceneSwitcher::Instance()->LoadChallengeReplay(
            replay, DescribeChallenge(userName, score.startDate(), score.endDate()), place);
    } catch (const std::exception& error) {
        DisplayRefusal(error);
    }
}

}  // namespace Gushmere::Client
