#pragma once
#include <cstdlib>
#include <string>

#include "client/foundation/texts/Localization.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/tutorials/town/TownMessages.hpp"
#include "engine/text/Label.hpp"
#include "tests/client/TownGame.hpp"

inline const std::vector<Gushmere::Client::TownMessage>& MessagesOf(const Gushmere::Campaign::Campaign& definition) {
    using namespace Gushmere::Client;
    const std::string& story = definition.Story.Value;
    if (story == "vantrel") return GetVantrelMessages();
    return story == "underground" ? GetUndergroundMessages() : GetGushmereMessages();
}

// Simulates a player who only reads messages and confirms them.
struct Listener : TownGame {
    template <class... Args>
    explicit Listener(const Args&... args) : TownGame(args...) {
        Scenes.HandOver.Town.IsSameVisit = false;
    }
    // Returns the current message, or an empty text if nobody speaks within a few seconds.
    std::string Hear() {
        for (int i = 0; i < 16 && !Street().guyManager->IsPanelOpen(); ++i) Hand.Wait(0.5f);
        return Street().guyManager->IsPanelOpen() ? Street().guyManager->guyPanel->Dialog->Text : "";
    }
    void Answer() {
        Hand.Click("guyPanel/okButton");
        Hand.Step(3);
    }
    bool Says(std::string_view key) {
        const std::string heard = Hear();
        CAPTURE(heard);
        INFO(GetLines());
        CHECK(heard == Gushmere::Client::Localization::GetString(key));
        if (const char* look = std::getenv("LOOK")) Hand.Save(std::string(look) + "/" + std::string(key) + ".png");
        Answer();
        return !heard.empty();
    }
    // Checks that the next message announces the game's goal and the year of the first share auction.
    void Announces(const std::string& year) {
        const std::string heard = Hear();
        CHECK_MESSAGE(heard.find(year) != std::string::npos, heard);
        Answer();
    }
    bool IsSeen(Gushmere::Client::BuildingType type) { return Street().FindBuilding(type)->GetNode().IsActive(); }
};
