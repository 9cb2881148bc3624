#pragma once
#include <memory>
#include <string_view>

#include "client/saves/SaveFile.hpp"
#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// Where a campaign is kept. One of the player's own is a file with all of it, under its name. An online one is its
// server's: here lies, under the game's number, what he has seen of it and the level that he left.
class KeptCampaign {
public:
    static std::unique_ptr<const KeptCampaign> Now();  // the current one
    virtual ~KeptCampaign() = default;

    virtual bool IsPlayed() const = 0;                               // the same still, or again
    virtual bool Save(CampaignSave& save, SaveTime time) const = 0;  // false if it isn't on the disk
    virtual void KeepCopy() const = 0;                               // of what can't be gone on with
    // The player may have gone on with it elsewhere, and is asked which one he wants.
    virtual bool IsFile(std::string_view saveName) const = 0;
    // He may do so at any time: each change is copied at once.
    virtual bool IsCopiedAtOnce() const = 0;
};

}  // namespace Gushmere::Client
