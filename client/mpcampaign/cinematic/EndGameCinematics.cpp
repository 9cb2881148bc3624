#include "client/mpcampaign/cinematic/EndGameCinematics.hpp"

#include <cmath>
#include <utility>

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/StreetSounds.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Input.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(EndGameCinematics);
ENGINE_COMPONENT(EndGameRide);
ENGINE_COMPONENT(RankingPortrait);

void EndGameRide::Created() {
    if (!stepSound) return;
    for (ClipPlayer* player : GetNode().GetAllBelow<ClipPlayer>()) {
        Listen(player->Reached, [this](auto&, const std::string& event) {
            if (event == "step" && std::abs(GetNode().GetPosition().X) < audibleX) GetApp().Audio.Play(stepSound);
        });
    }
}

void EndGameRide::Enabled() {
    GetNode().SetPosition({startX, GetNode().GetPosition().Y});
    playedHorn = false;
    if (driveSound) sound = GetApp().Audio.Play(driveSound);
}

bool EndGameRide::HasPassed(float x) const {
    const float at = GetNode().GetPosition().X;
    return startX < endX ? at > x : at < x;
}

void EndGameRide::Update() {
    const float way = (startX < endX ? speed : -speed) * GetClock().Delta;
    GetNode().SetPosition(GetNode().GetPosition() + Vec2{way, 0});
    if (hornSound && HasPassed(hornX) && !std::exchange(playedHorn, true)) GetApp().Audio.Play(hornSound);
    if (HasPassed(endX)) GetNode().SetActive(false);
}

void RankingPortrait::Setup(const EndGamePlayer& player) {
    if (nameText) nameText->Text = GetPlayerName(player);
    if (rankText) rankText->Text = std::to_string(player.Rank);
    const int user = GetUser(player);
    if (portrait) portrait->ShowTenant(player.TenantName);
    if (portrait && user >= 0) portrait->UpdateCosmetics(user);
    if (!figure) return;
    if (const TenantMap* tenant = TenantMapping::Get().Find(player.TenantName)) figure->SetName(tenant->pawnPrefab);
    FollowPortrait(*this, user, [this](const Cosmetic& worn) {
        // Characters without their own figure use a default one.
        const char* anybody = worn.isMale ? "people/gus" : "people/nell";
        figure->SetName(worn.pawn.empty() ? anybody : worn.pawn);
    });
}

constexpr const char* Overview = "mpcampaign/overview";

static void Exit() { SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER); }

static void SetStreetSounds(Scene& scene, bool active) {
    if (const auto* street = TryFindSingleton<MainStreet>(scene)) street->sounds->GetNode().SetActive(active);
}

static bool HasRecaps() {
    const auto& save = CampaignManager::Instance()->CampaignSave;
    return save && save->MultiplayerData && !save->MultiplayerData->OccasionRecaps.empty();
}

void EndGameCinematics::Created() {
    Listen(skipButton->Clicked, &EndGameCinematics::SkipToStats);
    Listen(MultiplayerCampaign::Instance()->NameLoaded, [this] { ShowTexts(); });
}

void EndGameCinematics::Show(Multiplayer::Models::EndGameStats stats) {
    endGameStats = std::move(stats);
    SetStreetSounds(GetScene(), false);
    ShowPlayers();
    ShowTexts();
    StartRoutine(FadeOutFadeIn());
}

// ---- The players and their statistics

void EndGameCinematics::ShowPlayers() {
    const std::vector<EndGamePlayer> ranking = GetRanking(endGameStats);
    for (const Portraits* portraits : {&rankingPortraits, &riders}) {
        for (size_t i = 0; i < portraits->size(); ++i) {
            RankingPortrait& portrait = *portraits->at(i);
            portrait.GetNode().SetActive(i < ranking.size());
            if (i < ranking.size()) portrait.Setup(ranking[i]);
        }
    }
}

void EndGameCinematics::ShowTexts() {
    const std::vector<EndGamePlayer> ranking = GetRanking(endGameStats);
    if (ranking.empty()) return;
    for (size_t i = 0; i < ranking.size(); ++i) {
        for (const Portraits* portraits : {&rankingPortraits, &riders}) {
            if (i < portraits->size() && portraits->at(i)->nameText) {
                portraits->at(i)->nameText->Text = GetPlayerName(ranking[i]);
            }
        }
    }
    mayorText->Text = Localization::GetString("endgamecinematic_mayormessage", {"winner", GetPlayerName(ranking[0])});

    while (creditsRoot->ChildCount() > 0) creditsRoot->GetChild(0).Destroy();
    float height = 0;
    for (const CreditsRow& row : MakeCredits(endGameStats)) {
        Node& entry = creditsRoot->AddTemplate(creditsEntry);
        entry.SetPosition({0, -height});
        height += entry.GetSize().Y + creditsGap;
        entry.Find<Label>("title")->Text = row.Title;
        for (size_t i = 0;; ++i) {
            Node* cell = entry.Find("player" + std::to_string(i + 1));
            if (!cell) break;
            cell->SetActive(i < row.Names.size());
            if (i >= row.Names.size()) continue;
            cell->Find<Label>("name")->Text = row.Names[i];
            cell->Find<Label>("stat")->Text = row.Stats[i];
        }
    }
    endYCredits = startYCredits + height + creditsMargin;
}

// ---- The animation

Routine EndGameCinematics::FadeOutFadeIn() {
    blackScreen->SetActive(true);
    for (float time = 0; time < fadeTime; time += GetClock().Delta) {
        blackScreen->SetOpacity(time / fadeTime);
        co_await NextFrame{};
    }
    content->SetActive(true);
    StartRoutine(TrainSequence());
    for (float time = 0; time < fadeTime; time += GetClock().Delta) {
        blackScreen->SetOpacity(1 - time / fadeTime);
        co_await NextFrame{};
    }
    blackScreen->SetActive(false);
    music = GetApp().Audio.Play(backgroundMusic, {.Loops = false});
    StartRoutine(TextSequence());
}

Routine EndGameCinematics::TrainSequence() {
    co_await Seconds{trainDelay};
    train->GetNode().SetActive(true);
    co_await Seconds{handCarDelay};
    handCar->GetNode().SetActive(endGameStats.playerStats.size() > 1);
    co_await Seconds{personDelay};
    person->GetNode().SetActive(endGameStats.playerStats.size() > 3);
    tumble->GetNode().SetActive(true);
}

Routine EndGameCinematics::TextSequence() {
    co_await Seconds{mayorMessageTime};
    for (float time = 0; time < mayorFadeTime; time += GetClock().Delta) {
        mayorRoot->SetOpacity(1 - time / mayorFadeTime);
        co_await NextFrame{};
    }
    mayorRoot->SetActive(false);
    creditsRoot->SetPosition({creditsRoot->GetPosition().X, startYCredits});
    creditsRoot->SetActive(true);
    while (creditsRoot->GetPosition().Y < endYCredits) {
        const float factor = !GetApp().Input.GetTouches().empty() ? creditScrollMultiplier : 1;
        const float way = factor * creditScrollSpeed * GetClock().Delta;
        creditsRoot->SetPosition(creditsRoot->GetPosition() + Vec2{0, way});
        co_await NextFrame{};
    }
    farewell->SetActive(true);
    co_await Until{[this] { return !GetApp().Audio.IsPlaying(music); }};
    co_await Until{[this] { return !person->GetNode().IsActive() && !tumble->GetNode().IsActive(); }};
    OpenCampaignStats();
}

// ---- The overview of all years afterwards, if there are any recaps

void EndGameCinematics::OpenCampaignStats() {
    if (IsClosing()) return;
    GetApp().Audio.Stop(music, 1);
    SetStreetSounds(GetScene(), true);
    const bool hasOverview = HasRecaps() && GetApp().Resources.HasText(std::string("layouts/") + Overview);
    MainStreet* town = hasOverview ? TryFindSingleton<MainStreet>(GetScene()) : nullptr;
    Close();
    if (!town) return Exit();
    town->Listen(town->OpenScreen(Overview).Closed, Exit);
}

}  // namespace Gushmere::Client
