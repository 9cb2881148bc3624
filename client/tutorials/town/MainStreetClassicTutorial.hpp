#pragma once
#include "client/tutorials/town/MainstreetTutorialBase.hpp"

namespace Gushmere::Client {

// The first years in Gushmere, in which the town opens step by step.
class MainStreetClassicTutorial : public MainstreetTutorialBase {
public:
    static constexpr float ReminderDelay = 10;  // seconds until the mayor points out the wagon again

protected:
    const std::vector<TownMessage>& GetMessages() const override { return GetGushmereMessages(); }
    void PrepareTown(const TownState& town) override;
    void Follow(const TownMessage& message) override;

private:
    void NoteProgress(const TownState& town);
    Engine::Routine VisitFactory();
    Engine::Routine ShowTenants();
    Engine::Routine RepeatMessageDelay(const TownMessage* message);
    Engine::Routine FactoryTutorial();

    bool areTenantsKnown = false;
};

}  // namespace Gushmere::Client
