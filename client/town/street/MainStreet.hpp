#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client/app/HandOver.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/screens/TownScreen.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "client/town/street/StreetAttention.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

class BuildingPanel;
class Jill;
class MainStreetBuilding;
class StreetSounds;
class TenantCards;
class TownEnd;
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
                     (Engine::Handle<TownPauseMenu>, pauseMenu), (Engine::Handle<TownEnd>, end))

    static MainStreet& Of(Engine::Scene& scene);  // throws if the scene has none

    void Created() override;
    void Start() override;
    void Update() override;

    const TownArrival& GetArrival() const { return arrival; }
    bool IsDeparting() const;  // the player is on his way to a level: nothing else can be done
    // Nobody speaks, nothing is open: what happens now is noticed.
    bool IsCalm() const { return GetAttention().IsCalm(); }

    // --- Visits
    // A click, or another's wish to go there; NONE leaves the building that is open. False if it can't be now. Words
    // that were read are over then; all others are said when the player comes out again. Where he is asked something
    // first, `goOn` is done after his answer: by default, the same click.
    bool BuildingClicked(BuildingType type, std::function<void()> goOn = {});
    // The same for the player's own press: where it can't be yet, he is taken there as soon as it can.
    void Visit(BuildingType type);
    bool VisitUnderFinger();  // beside somebody's words; false: no house lies there, or it can't be now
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

    // --- Full screens
    // Whatever the year has once is reached here alone: by tickets, somebody's words, or because it was left. Nothing
    // opens where it is done.
    void Attend(Due what);
    TownScreen& OpenScreen(std::string_view layout);
    TownScreen* GetOpenScreen() const { return screen ? &*screen : nullptr; }
    bool IsCovered() const { return screen || report; }
    void EnterTown();  // the street is seen again
    void UpdatePointers();
    void SetTownAudio(bool mute);

private:
    StreetAttention GetAttention() const;
    bool IsPatient() const;
    bool AnswerSpeech();
    void ForgetNews();
    GuyDialog MakeDialog(BuildingType type);
    GuyDialog MakeWagonDialog();
    void LeaveBuilding();
    void ShowBuilding(BuildingType type);
    void Meet(BuildingType type);
    void AskDebtor();
    void BeginSpeech();
    Engine::Routine ShowReport(bool isTotal);
    Engine::Routine TakeBalloon();

    TownArrival arrival;
    std::map<BuildingType, Engine::Handle<MainStreetBuilding>> buildings;
    Engine::Handle<Jill> jill;
    Engine::Handle<TownScreen> screen;
    Engine::Handle<Engine::Node> report;        // of last year, or of all
    Engine::RoutineHandle flight;               // to the deep level
    BuildingType awaited = BuildingType::NONE;  // the player has pressed it, and it can't be visited yet
    bool arePointersDue = false;
    bool sawMarket = false;  // whoever kept his finds has decided so
};

}  // namespace Gushmere::Client
