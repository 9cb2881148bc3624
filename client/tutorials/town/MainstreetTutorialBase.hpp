#pragma once
#include "client/campaign/TownEvents.hpp"
#include "client/guys/GuyDialog.hpp"
#include "client/tutorials/town/TownMessages.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

class MainStreet;

// The people of a town who speak of their own accord. What they say stands in a table (TownMessages.hpp); a campaign's
// own component adds only what is staged: trains, cards, who waits for whom. Its street's layout names it. Where
// the town needn't explain itself, everybody keeps silent.
class MainstreetTutorialBase : public Engine::Component {
public:
    void Created() override;
    void Start() override;
    void Remove();  // nobody says a word any more

    virtual const std::vector<TownMessage>& GetMessages() const = 0;
    // Says it, whenever; nothing follows but this.
    void Show(const TownMessage& message, std::function<void()> then, std::optional<Due> invites = {});

protected:
    virtual void SetTheStage(const TownState&) {}  // each time the street is seen, before anybody speaks
    virtual void Follow(const TownMessage&) {}

    bool IsSilent() const;
    static bool IsOver(const TownState& town);  // the sign of the campaign's end stands above the street
    void Tell(TownMoment when);
    void Say(const TownMessage& message);
    MainStreet& GetStreet() const;

private:
    void OnEnterTown();
    void SayFarewell();  // whatever the end of the campaign still owes the player
    void Heard(const TownMessage& message);
    GuyDialog MakeGuestDialog(const std::string& guest);

    bool hasComeToTown = false;
};

}  // namespace Gushmere::Client
