#pragma once
#include "client/campaign/TownEvents.hpp"

namespace Gushmere::Client {

// What has the player's attention in the street, and so what he and others may do now.
struct StreetAttention {
    bool IsLeaving = false;   // he is on his way to a level
    bool IsCovered = false;   // a full screen or a report lies over the street
    bool IsVisiting = false;  // somebody's house is open
    bool IsAsked = false;     // whether to go to his land
    bool IsStaged = false;    // a train comes in, cards are dealt: all watch
    bool IsShut = false;      // all doors, once the campaign is over
    bool IsHeard = false;     // somebody speaks, comes or waits
    bool IsHeardOut = false;  // and nobody is visited before that is over

    // What happens now is noticed.
    bool IsCalm() const { return !IsElsewhere() && !IsAsked && !IsStaged && !IsHeard; }
    bool IsElsewhere() const { return IsLeaving || IsCovered || IsVisiting; }
    bool MayBeSpokenTo() const { return !IsLeaving && !IsCovered && !IsAsked; }
    // NONE: he leaves whom he visits.
    bool MayVisit(BuildingType type) const {
        if (IsLeaving || IsCovered) return false;
        return type == BuildingType::NONE || (!IsStaged && !IsShut && !IsHeardOut);
    }
    bool IsPressRemembered() const { return IsStaged || IsHeardOut; }    // until he may visit them
    bool IsLedOn() const { return !IsLeaving && !IsStaged && !IsShut; }  // by arrows
};

}  // namespace Gushmere::Client
