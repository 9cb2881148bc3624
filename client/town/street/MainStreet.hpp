#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/app/HandOver.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/screens/TownScreen.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/street/StreetAttention.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

class BuildingPanel;
class CampaignEventSubscriber;
class Feast;
class Jill;
class MainStreetBuilding;
class StreetSounds;
class TenantCards;
class TownPauseMenu;

// The town between two levels: who may be visited, who speaks, which screen is open. Only one thing has the player's
// attention at a time.
//
//   MainStreet& street = MainStreet::Of(GetScene());
//   street.BuildingClicked(BuildingType::BANK);
//   street.AddBuildingMessage({.Building = BuildingType::TOWNHALL, .Text = text});
class MainStreet : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, streetRoot),  // the campaign's street is put there
                     (Engine::Handle<GuyManager>, guyManager), (Engine::Handle<BuildingPanel>, panel),
                     (Engine::Handle<TenantCards>, cards),
                     (Engine::Handle<Engine::Node>, windows),  // full screens lie there
                     (Engine::Handle<StreetSounds>, sounds), (Engine::Handle<Engine::Button>, leave),
                     (Engine::Handle<TownPauseMenu>, pauseMenu), (Engine::Handle<Engine::Node>, gameoverText),
                     (Engine::Handle<Engine::Button>, beginAgain), (Engine::Handle<Engine::Button>, toMenu),
                     (Engine::Handle<Feast>, feast))

    MainStreet();
    ~MainStreet() override;
    static MainStreet& Of(Engine::Scene& scene);  // throws if the scene has none

    void Created() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;

    const TownArrival& GetArrival() const { return arrival; }
    bool IsDeparting() const;  // the player is on his way to a level: nothing else can be done
    // Nobody speaks, nothing is open: what happens now is noticed.
    bool IsCalm() const { return GetAttention().IsCalm(); }

    // --- Visits
    // A click, or another's wish to go there; NONE leaves the building that is open. False if it can't be now. Words
    // that were read are over then; all others are said when the player comes out again.
    bool BuildingClicked(BuildingType type);
    // The same for the player's own press: where it can't be yet, he is taken there as soon as it can.
    void Visit(BuildingType type);
    bool MayVisit(BuildingType type) const { return GetAttention().MayVisit(type); }
    bool IsAwaited(BuildingType type) const { return type == awaited; }
    BuildingType activePanel = BuildingType::NONE;  // who has the player's attention
    MainStreetBuilding* FindBuilding(BuildingType type) const;
    Jill* GetJill() const;
    void Do(const TicketInfo& ticket);  // what confirming it means

    // --- Speech
    struct Message {
        BuildingType Building;  // whose keeper walks out and says it; NONE: who drives the wagon
        std::string Text;
        std::function<void()> OnClose{};  // even if he was never heard
        std::function<void()> OnOk{};     // with a question: the answer yes
        bool HasCancelButton = false;
        bool AlwaysLast = false;
        std::function<void()> OnOpen{};
        std::optional<Due> Invites{};  // he takes the player along to it, and is silent if it is done by then
        bool IsIntroduction = false;   // whoever visits him meanwhile needs none
    };
    void AddBuildingMessage(Message message);
    void AddMessage(GuyDialog dialog, Message message);  // the same for somebody who comes from elsewhere
    // By a ticket's label: where one of these says no, the ticket isn't offered.
    std::multimap<std::string, std::function<bool()>> ticketFilters;
    // Narration: while one of these says no, nobody can be visited and no arrow shows.
    std::vector<std::function<bool()>> sendTownMessagesConditions;
    bool canClickBuildings = true;

    // --- Full screens
    // Whatever the year has once is reached here alone: by tickets, somebody's words, or because it was left. Nothing
    // opens where it is done.
    void Attend(Due what);
    TownScreen& OpenScreen(std::string_view layout);
    TownScreen* GetOpenScreen() const { return screen ? &*screen : nullptr; }
    void EnterTown();  // the street is seen again
    void ShowEnd();    // of the campaign, above the roofs
    // The same when it has just come to that: once the street is seen, with a tune, and a feast for who has won.
    // Who has something to say about it speaks first, then the feast begins.
    void CelebrateEnd() { isEndDue = true; }
    void UpdatePointers();
    void SetTownAudio(bool mute);

    // --- What all players of an online campaign made of a year (StreetRecaps.cpp). A ticket asks for it alone; else
    // the mayor introduces it.
    void DisplayLevelRecap(int occasion, bool fromTownhallTicket);
    void DisplayStockAuctionRecap(int occasion, bool fromTownhallTicket, bool isEndgame);
    void DisplayLatestRecap();  // the town hall's ticket
    void ShowDueRecap();        // of a year that all have finished and the player hasn't seen

private:
    StreetAttention GetAttention() const;
    bool IsBusy() const;
    bool AnswerSpeech();
    void ForgetNews();
    bool IsCovered() const { return screen || report; }
    GuyDialog MakeDialog(BuildingType type);
    GuyDialog MakeWagonDialog();
    void LeaveBuilding();
    void ShowBuilding(BuildingType type);
    void Meet(BuildingType type);
    void Greet();
    void BeginSpeech();
    void PlayEnd();
    void OpenExcerpt(bool isTotal);
    Engine::Routine TakeBalloon();
    Engine::Routine TellYear(RecapOrder order, bool isIntroduced);
    void Announce(const std::string& text, const std::shared_ptr<int>& untold);
    void ShowPlayerAFKDialog(int occasion, const std::shared_ptr<int>& untold);

    TownArrival arrival;
    std::map<BuildingType, Engine::Handle<MainStreetBuilding>> buildings;
    Engine::Handle<Jill> jill;
    std::unique_ptr<CampaignEventSubscriber> subscriber;
    Engine::Handle<TownScreen> screen;
    Engine::Handle<Engine::Node> report;  // of last year, or of all
    bool useMessageQueue = false;  // in the first year and after a level people finish first what they have to say
    BuildingType awaited = BuildingType::NONE;  // the player has pressed it, and it can't be visited yet
    std::map<BuildingType, std::string> introductions;
    double spokenAt = 0;
    bool arePointersDue = false;
    bool isOnline = false;  // when the town was built
    bool wasReading = false;
    bool wasBusy = false;  // in the last frame: one key does one thing
    bool isFlying = false;
    bool isEndDue = false, wasEndPlayed = false;
    double silentUntil = 0;           // the campaign's end is heard first
    int RecapOccasionToDisplay = -1;  // shown last
    bool sawMarket = false;           // whoever kept his finds has decided so
};

}  // namespace Gushmere::Client
