#include "client/tutorials/town/MainStreetClassicTutorial.hpp"

#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/publisher/Links.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MainStreetClassicTutorial);

void MainStreetClassicTutorial::PrepareTown(const TownState& town) {
    if (town.Data.Occasion == 1 && !areTenantsKnown) GetStreet().cards->HideAll();
    NoteProgress(town);
}

// Prepares to ask the player for a rating after the lessons and after the first province, and asks once each time.
void MainStreetClassicTutorial::NoteProgress(const TownState& town) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    GlobalProgress& progress = saves.Progress();
    const int year = town.Data.Occasion;
    const bool knowsGame = year == 5, hasNewLand = year == town.Data.GetStartingOccasionForArea(1);
    if (!knowsGame && !hasNewLand) return;
    RateUs prompt;
    prompt.Preload();
    if (std::exchange(knowsGame ? progress.HasShowRateUsAfterLevel5 : progress.HasShowRateUsAfterFirstArea, true))
        return;
    progress.HasCompletedClassicTutorial = progress.HasCompletedClassicTutorial || knowsGame;
    saves.SaveProgress();
    prompt.Show(false);
}

void MainStreetClassicTutorial::Follow(const TownMessage& message) {
    if (message.Then == Sequel::Tenants) StartRoutine(ShowTenants());
    if (message.Then == Sequel::Reminder) StartRoutine(RepeatMessageDelay(&message));
    if (message.Then == Sequel::VisitFactory) StartRoutine(VisitFactory());
    if (message.Then == Sequel::ExplainFactory && !CampaignManager::Instance()->SkipTutorials()) {
        StartRoutine(FactoryTutorial());
    }
}

Routine MainStreetClassicTutorial::VisitFactory() {
    // Waits until the speaker has left and nobody else is speaking.
    co_await Until{[this] { return GetStreet().IsCalm(); }};
    GetStreet().BuildingClicked(BuildingType::FACTORY);
}

// Shows the tenants' cards one after another.
Routine MainStreetClassicTutorial::ShowTenants() {
    if (std::exchange(areTenantsKnown, true)) co_return;
    TenantCards& cards = *GetStreet().cards;
    for (int i = 0; i < cards.GetCount(); ++i) {
        cards.Show(i);
        PlaySound(*this, "town/tenant_introduced");
        co_await Seconds{1};
    }
    Tell(TownMoment::TenantsKnown);
}

// Repeats a message after a delay. Stops if the street is closed. The message must be static, because only its pointer
// is stored.
Routine MainStreetClassicTutorial::RepeatMessageDelay(const TownMessage* message) {
    co_await Seconds{ReminderDelay};
    co_await Until{[this] { return GetStreet().IsCalm(); }};
    Say(*message);
}

}  // namespace Gushmere::Client
