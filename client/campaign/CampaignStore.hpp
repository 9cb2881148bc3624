#pragma once
#include <memory>
#include <string_view>

#include "client/saves/SaveRecords.hpp"
#include "client/saves/SaveTime.hpp"

namespace Gushmere::Client {

// Defines where a campaign is saved. A single-player campaign is stored completely in a file with its name. An online
// campaign is stored by its server; only the player's own progress and unfinished level are saved on this device, under
// the game's id.
class CampaignStore {
public:
    static std::unique_ptr<const CampaignStore> Now();  // returns the store of the current campaign
    virtual ~CampaignStore() = default;

    virtual bool IsPlayed() const = 0;                               // whether this campaign is still the current one
    virtual bool Save(CampaignSave& save, SaveTime time) const = 0;  // returns false if it couldn't be written to disk
    virtual void KeepCopy() const = 0;                               // keeps a copy of a save that can't be continued
    // Returns whether the current campaign is stored in the save with this name.
    virtual bool IsFile(std::string_view saveName) const = 0;
    // Returns whether each change is copied to the server at once, so that the player can switch to another device at
    // any time.
    virtual bool IsCopiedImmediately() const = 0;
};

}  // namespace Gushmere::Client
