#pragma once
#include "client/campaign/TownEvents.hpp"

namespace Gushmere::Client {

// What has the player's attention in town, which determines what can happen now.
struct StreetAttention {
    bool IsLeaving = false;           // the player is leaving for a level
    bool IsCovered = false;           // a full screen or a report covers the street
    bool IsVisiting = false;          // a building is open
    bool IsAsked = false;             // the player is asked whether to go to the land
    bool IsStaged = false;            // an animation is running that the player should see, such as an arriving train
    bool IsShut = false;              // all buildings are closed because the campaign is over
    bool IsHeard = false;             // somebody is speaking, approaching or waiting
    bool IsSpeechUnfinished = false;  // the speech must be finished before any visit

    // Returns whether the player will notice something new.
    bool IsCalm() const { return !IsAwayFromStreet() && !IsAsked && !IsStaged && !IsHeard; }
    bool IsAwayFromStreet() const { return IsLeaving || IsCovered || IsVisiting; }
    bool CanReceiveSpeech() const { return !IsLeaving && !IsCovered && !IsAsked; }
    // NONE stands for leaving the current building.
    bool MayVisit(BuildingType type) const {
        if (IsLeaving || IsCovered) return false;
        return type == BuildingType::NONE || (!IsStaged && !IsShut && !IsSpeechUnfinished);
    }
    bool IsPressRemembered() const {
        return IsStaged || IsSpeechUnfinished;
    }  // the click takes effect as soon as possible
    bool ShowsArrows() const { return !IsLeaving && !IsStaged && !IsShut; }  // whether arrows are visible
};

}  // namespace Gushmere::Client
