#pragma once
#include "client/campaign/TownEvents.hpp"
#include "client/guys/GuyDialog.hpp"
#include "client/tutorials/town/TownMessages.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

class MainStreet;

// Shows the messages that people in town say on their own initiative. The texts are in tables (TownMessages.hpp).
// Derived components for each campaign add animations such as arriving trains. Does nothing in towns without
// explanations.
class MainstreetTutorialBase : public Engine::Component {
public:
    void Created() override;
    void Start() override;
    void Remove();  // stops the tutorial, which then shows no more messages

    virtual const std::vector<TownMessage>& GetMessages() const = 0;
    // Shows a message without checking its conditions, and calls `then` afterwards. If `isTrue` is given and returns
    // false when the speaker's turn comes, the message is skipped.
    void Show(const TownMessage& message, std::function<void()> then, std::optional<Due> invites = {},
              std::function<bool()> isTrue = {});

protected:
    virtual void PrepareTown(const TownState&) {}  // called whenever the street becomes visible, before anybody speaks
    virtual void Follow(const TownMessage&) {}

    bool IsSilent() const;
    static bool IsOver(const TownState& town);  // whether the street shows the end of the campaign
    // Returns whether this building's owner still has to say farewell to the player after the campaign's end.
    bool HasFarewell(const TownState& town, BuildingType who) const;
    void Tell(TownMoment when);
    void Say(const TownMessage& message);
    MainStreet& GetStreet() const;

private:
    void OnEnterTown();
    void SayFarewell();  // says the remaining farewells at the end of the campaign
    void RecordHeardMessage(const TownMessage& message);
    GuyDialog MakeGuestDialog(const std::string& guest);

    bool hasArrivedInTown = false;
};

}  // namespace Gushmere::Client
