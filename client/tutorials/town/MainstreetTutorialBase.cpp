#include "client/tutorials/town/MainstreetTutorialBase.hpp"

#include <utility>

#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/MainStreetBuilding.hpp"

namespace Gushmere::Client {

namespace {

// What was said since the player came to town. He may leave it to watch a recording, and come back.
struct ThisVisit : Singleton<ThisVisit> {
    bool HasBegun = false;
    std::vector<std::string> Told;
};

}  // namespace

MainStreet& MainstreetTutorialBase::GetStreet() const { return MainStreet::Of(GetScene()); }

void MainstreetTutorialBase::Created() {
    if (SceneSwitcher::Instance()->IsMultiplayer) return;
    TownEvents& events = TownEvents::Of(GetScene());
    Listen(events.StartOccasion, [this] { Tell(TownMoment::NewYear); });
    Listen(events.TownEntered, &MainstreetTutorialBase::OnEnterTown);
    Listen(events.OnGameWin, [this] { Tell(TownMoment::Won); });
    Listen(events.OnGameLost, [this] { Tell(TownMoment::Lost); });
}

void MainstreetTutorialBase::Start() {
    const auto town = TownState::Now();
    if (town && !town->Online && IsOver(*town)) GetStreet().gameoverText->SetActive(true);
}

void MainstreetTutorialBase::Remove() {
    StopListening();
    StopRoutines();
}

bool MainstreetTutorialBase::IsOver(const TownState& town) const { return town.Data.GameOver(); }

void MainstreetTutorialBase::OnEnterTown() {
    ThisVisit& visit = *ThisVisit::Instance();
    if (std::exchange(SceneSwitcher::Instance()->showTownMsgs, false)) {
        visit.HasBegun = true;
        visit.Told.clear();
    }
    if (!visit.HasBegun) return;
    SetTheStage(*TownState::Now());
    Tell(TownMoment::Street);
}

void MainstreetTutorialBase::Tell(TownMoment when) {
    for (const TownMessage* message :
         ChooseMessages(GetMessages(), when, *TownState::Now(), ThisVisit::Instance()->Told)) {
        Say(*message);
    }
}

void MainstreetTutorialBase::Say(const TownMessage& message) {
    MainStreetBuilding* house = message.IsIntroduction ? GetStreet().FindBuilding(message.Who) : nullptr;
    const auto present = [house = Engine::Handle<MainStreetBuilding>(house)] {
        if (house) house->ShowName(true);
    };
    if (house) house->ShowName(false);
    GetStreet().AddBuildingMessage({.Building = message.Who,
                                    .Text = Localization::GetString(message.Text),
                                    .OnClose =
                                        [this, &message, present] {
                                            present();  // even if he was never heard
                                            Heard(message);
                                            Follow(message);
                                        },
                                    .AlwaysLast = message.IsIntroduction,
                                    .OnOpen = present});
}

// Only then is it remembered: who quits before hears it again.
void MainstreetTutorialBase::Heard(const TownMessage& message) {
    if (message.OnceACampaign) TownState::Now()->Save.TutorialData.CompletedTutorials.push_back(message.Text);
}

void MainstreetTutorialBase::Follow(const TownMessage& message) {
    if (message.Then == Sequel::LandAuction) GetStreet().OpenScreen("screens/land_auction");
    if (message.Then == Sequel::GameOver) GetStreet().gameoverText->SetActive(true);
}

}  // namespace Gushmere::Client
