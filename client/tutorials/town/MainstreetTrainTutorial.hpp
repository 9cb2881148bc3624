#pragma once
#include "client/town/Train.hpp"
#include "client/tutorials/town/MainstreetTutorialBase.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// A town whose first year begins with the arrival of a train. The train arrives when the player has land; until then,
// buildings can't be visited.
class MainstreetTrainTutorial : public MainstreetTutorialBase {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Locomotive>, locomotive))

    void Created() override;

protected:
    void PrepareTown(const TownState& town) override;
    void WaitFor(Locomotive& vehicle, TownMoment arrival);  // delays messages and visits until the vehicle has arrived
    void ShowNames(bool show);  // shows the names of people who arrive and leave with the train

private:
    bool hasTrainArrived = false;
};

class MainStreetVANTRELTutorial : public MainstreetTrainTutorial {
public:
    void Created() override;

protected:
    const std::vector<TownMessage>& GetMessages() const override { return GetVantrelMessages(); }
    void Follow(const TownMessage& message) override;

private:
    Engine::Routine ShowDeparture();
};

// The tutorial of the underground town. It begins with a mayor who arrives by car and sells the land.
class MainstreetUndergroundTutorial : public MainstreetTrainTutorial {
public:
    GUSHMERE_DERIVED_MEMBERS(MainstreetTrainTutorial, (Engine::Handle<Locomotive>, car))

    void Created() override;

protected:
    const std::vector<TownMessage>& GetMessages() const override { return GetUndergroundMessages(); }
    void PrepareTown(const TownState& town) override;
    void Follow(const TownMessage& message) override;

private:
    void AnnounceDepthRewards();
    void GiveDynamite();
    void DismissBoyd();
};

}  // namespace Gushmere::Client
