#pragma once
#include "client/campaign/TownEvents.hpp"

namespace Gushmere::Client {

// The state of the town's screen, which determines what the player can do now.
struct StreetAttention {
    bool IsLeaving = false;           // whether the player is leaving for a level
    bool IsCovered = false;           // whether a full-screen window or a report covers the street
    bool IsVisiting = false;          // whether a building is open
    bool IsAsked = false;             // true while the game asks the player whether to go to the land
    bool IsCutsceneRunning = false;   // whether an important animation runs, such as a train's arrival
    bool IsShut = false;              // whether all buildings are closed because the campaign is over
    bool IsDeserted = false;          // whether only the town hall is open, because the others arrive by train
    bool IsSomebodySpeaking = false;  // whether somebody is speaking, approaching or waiting to speak

    // Returns whether nothing distracts the player, so that they will notice an announcement.
    bool IsCalm() const { return !IsAwayFromStreet() && !IsAsked && !IsCutsceneRunning && !IsSomebodySpeaking; }
    bool IsAwayFromStreet() const { return IsLeaving || IsCovered || IsVisiting; }
    bool CanReceiveSpeech() const { return !IsLeaving && !IsCovered && !IsAsked; }
    // Returns whether a building or, for NONE, the wagon is open. Arrows only point at open ones.
    bool IsOpen(BuildingType type) const {
        return !IsLeaving && !IsCutsceneRunning && !IsShut && (!IsDeserted || type == BuildingType::TOWNHALL);
    }
    // Returns whether the player can visit a building. NONE stands for leaving the current one.
    bool MayVisit(BuildingType type) const {
        return !IsLeaving && !IsCovered && (type == BuildingType::NONE || IsOpen(type));
    }
};

}  // namespace Gushmere::Client
