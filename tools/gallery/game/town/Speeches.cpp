#include "client/tutorials/town/MainstreetTutorialBase.hpp"
#include "tools/gallery/game/town/Town.hpp"

using namespace Gushmere::Client;

// Shows everything that the people of a town say without being asked.
PICTURES(narration) {
    constexpr int Grown = 9;  // a year in which all houses exist
    for (const std::string town : {"gushmere", "vantrel", "underground"}) {
        MainStreet& street = Gallery::OpenTown(stage, town, Grown);
        GuyManager& people = *street.guyManager;
        people.movementSpeed = 1e6f;  // high speed, so that people arrive at once
        auto* narration = street.streetRoot->GetAllBelow<MainstreetTutorialBase>().front();
        Engine::Node* car = street.streetRoot->Find("street/car");
        for (const TownMessage& message : narration->GetMessages()) {
            const std::string state = town + "-" + message.Text;
            if (!stage.IsWanted(state)) continue;
            if (car) car->SetActive(message.Guest == "mayorcar");
            narration->Show(message, [] {});
            for (int i = 0; i < 20 && !people.IsPanelOpen(); ++i) stage.Hand.Step();
            stage.Save(state);
            people.EmptyQueueAndClosePanel();
            stage.Hand.Step(3);
        }
    }
}
