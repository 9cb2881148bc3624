#pragma once
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/app/HandOver.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/foundation/running/Scenes.hpp"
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

// The town between two levels. Decides which building can be visited, who speaks and which screen is open. Only one
// building, speech or screen is active at a time.
//
//   MainStreet& street = MainStreet::Of(GetScene());
//   street.BuildingClicked(BuildingType::BANK);
//   street.AddBuildingMessage({.Building = BuildingType::TOWNHALL, .Text = text});
class MainStreet : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Node>, streetRoot),  // the parent of the campaign's street
                     (Engine::Handle<GuyManager>, guyManager), (Engine::Handle<BuildingPanel>, panel),
                     (Engine::Handle<TenantCards>, cards),
                     (Engine::Handle<Engine::Node>, windows),  // the parent of full-screen windows
                     (Engine::Handle<StreetSounds>, sounds), (Engine::Handle<Engine::Button>, leave),
                     (Engine::Handle<TownPauseMenu>, pauseMenu), (Engine::Handle<TownEnd>, end),
                     (Engine::Handle<Engine::Node>, challengeNote))  // describes the Drillfest's current challenge

    // Returns the scene's street; throws if there is none.
    static MainStreet& Of(Engine::Scene& scene) { return FindSingleton<MainStreet>(scene); }

    void Created() override;
    void Start() override;
    void Update() override;

    const TownArrival& GetArrival() const { return arrival; }
    bool IsDeparting() const;  // whether the player is leaving for a level, which blocks other actions
    // Returns whether nobody is speaking and no window is open, so that the player will notice an announcement.
    bool IsCalm() const { return GetAttention().IsCalm(); }

    // --- Visiting buildings
    // Opens a building, or closes the current one for NONE. Returns false if that isn't possible now. A speech that was
    // read is closed. All others are repeated after the visit, and so are questions and invitations. If the player has
    // to answer a question first, `goOn` is called afterwards; by default it repeats the click.
    bool BuildingClicked(BuildingType type, std::function<void()> goOn = {});
    // Opens a building that the player has clicked, or remembers the click until the current cutscene has ended.
    // Returns false if the building can't be visited.
    bool Visit(BuildingType type);
    bool MayVisit(BuildingType type) const { return GetAttention().MayVisit(type); }
    bool IsWagonOpen() const { return GetAttention().IsOpen(BuildingType::NONE); }
    bool IsAwaited(BuildingType type) const { return type == awaited; }
    BuildingType activePanel = BuildingType::NONE;  // the building that is open
    MainStreetBuilding* FindBuilding(BuildingType type) const;
    Jill* GetJill() const;
    void Do(const TicketInfo& ticket);  // performs the ticket's action

    // --- Speech
    struct Message {
        BuildingType Building;  // the building whose keeper speaks; NONE: the wagon's driver
        std::string Text;
        std::function<void()> OnClose{};  // called when the message is closed, even if it was never shown
        std::function<void()> OnOk{};     // makes the message a question; called if the player answers "yes"
        bool HasCancelButton = false;
        bool AlwaysLast = false;
        std::function<void()> OnOpen{};
        // The activity whose screen opens after the message. The message is skipped if the player has already done the
        // activity.
        std::optional<Due> Invites{};
        bool IsIntroduction = false;     // whether to skip the message if the player visits the speaker first
        std::function<bool()> IsTrue{};  // skips the message if it returns false when the speaker's turn comes
    };
    void AddBuildingMessage(Message message);
    void AddMessage(GuyDialog dialog, Message message);  // adds a message by somebody who doesn't belong to a building
    // Functions that decide whether a ticket is visible, by its label. If one of them returns false, the ticket is
    // hidden.
    std::multimap<std::string, std::function<bool()>> ticketFilters;
    // Conditions that lessons can add. While one of them returns false, buildings can't be visited and no arrows are
    // shown.
    std::vector<std::function<bool()>> sendTownMessagesConditions;

    // --- Full screens
    // Opens the screen for an activity that is possible once a year. All tickets, speeches and interrupted games use
    // this function. Does nothing if the activity is already done.
    void OpenDueScreen(Due what);
    // Opens a screen by its layout. If another one is already open, or opens because the current speech ends, returns
    // that one.
    TownScreen& OpenScreen(std::string_view layout);
    TownScreen* GetOpenScreen() const { return screen ? &*screen : nullptr; }
    bool IsCovered() const { return screen || report; }
    void EnterTown();  // must be called when a full-screen window closes and reveals the street
    void UpdatePointers();
    void SetTownAudio(bool mute);

private:
    StreetAttention GetAttention() const;
    bool IsReading() const;  // whether a tenant's scroll or the challenge's note is open
    void StopReading();
    bool EndsSpeech(BuildingType clicked) const;
    bool AnswerSpeech();
    void MarkNewsAsRead();
    GuyDialog MakeDialog(BuildingType type);
    GuyDialog MakeWagonDialog();
    void LeaveBuilding();
    void ShowBuilding(BuildingType type);
    void Meet(BuildingType type);
    void AskDebtor();
    void BeginSpeech();
    Engine::Routine ShowReport(bool isTotal);
    void TakeBalloon();

    TownArrival arrival;
    std::map<BuildingType, Engine::Handle<MainStreetBuilding>> buildings;
    Engine::Handle<Jill> jill;
    Engine::Handle<TownScreen> screen;
    Engine::Handle<Engine::Node> report;        // the report about the last year or the whole campaign
    bool isFlying = false;                      // whether the balloon is leaving for the deep level
    BuildingType awaited = BuildingType::NONE;  // a clicked building that opens as soon as it can be visited
    // The closed building that the player has clicked, while a speech about it is running or about to begin.
    BuildingType announced = BuildingType::NONE;
    bool isAnswerNeeded = false;             // whether the current speech is a question or an invitation
    BuildingType host = BuildingType::NONE;  // the building that the current speech invites the player to, if any
    bool needPointerUpdate = false;
    std::set<BuildingType> visited;  // the buildings that the player has entered since the town opened
};

}  // namespace Gushmere::Client
