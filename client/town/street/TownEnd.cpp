#include "client/town/street/TownEnd.hpp"

#include <utility>

#include "client/campaign/TownState.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/town/offers/PlayWagon.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/TownPauseMenu.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(TownEnd);

void TownEnd::Created() {
    Listen(beginAgain->Clicked, [this] { MainStreet::Of(GetScene()).GetJill()->DisplayPanel(); });
    Listen(toMenu->Clicked, [this] { MainStreet::Of(GetScene()).pauseMenu->BackToMenu(false); });
}

void TownEnd::Show() {
    const auto town = TownState::Now();
    const bool hasWon = town->HasWon();
    const Campaign::TenantData* winner = town->FindWinner();
    sign->SetActive(true);
    auto& label = sign->Find("words")->Require<Label>();
    label.Text = winner && winner != &town->Player()
                     ? Localization::GetString("game_over_winner", {"name", town->GetNameOf(*winner)})
                     : Localization::GetString(hasWon ? "game_won" : "game_over");
    label.Tint = GetApp().Resources.GetColor(hasWon ? "teal" : "red");
    feast->GetNode().SetActive(hasWon);
    // Show the buttons to continue or leave, except while the mayor still has to announce the bonus island, and in
    // online campaigns, where the farewell leads back to the menu.
    ways->SetActive(!town->IsBonusIslandDue() && !town->AreBuildingsClosed());
    beginAgain->GetNode().SetActive(AllowedStart(*town).CanRestart);
}

void TownEnd::Update() {
    if (!isDue || MainStreet::Of(GetScene()).IsCovered()) return;
    isDue = false;
    Play();
}

void TownEnd::Play() {
    constexpr double Moment = 3.5;  // seconds of music before the first speech
    Show();
    if (std::exchange(wasPlayed, true)) return;
    const bool hasWon = TownState::Now()->HasWon();
    silentUntil = GetClock().RealTime + Moment;
    sounds->PlayOnce(hasWon ? "music/victory" : "music/defeat");
    if (hasWon) feast->Begin();
}

bool TownEnd::MaySpeak() const { return !isDue && GetClock().RealTime >= silentUntil; }

}  // namespace Gushmere::Client
