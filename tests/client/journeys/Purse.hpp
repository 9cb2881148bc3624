#pragma once

#include <algorithm>
#include <deque>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "client/campaign/CampaignManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "engine/app/App.hpp"
#include "tests/Test.hpp"

// Checks the saved files from which a game continues after a crash: a save must contain both a purchase and its
// payment, or neither.
class Purse {
public:
    explicit Purse(Engine::App& app, const std::string& name = "mine")
        : name(name),
          folder(app.Options.UserFolder / "userdata"),
          frames(app.FrameBegan.Subscribe([this](auto&, float) { Look(); })) {}

    // Forgets all recorded states. Must be called before a different campaign is saved.
    void Forget() {
        seen.clear();
        before.reset();
        last = {};
    }
    int Saves = 0;

    // Reports an error. Simulated players with a log file replace this function.
    std::function<void(const std::string& what)> Tells = [](const std::string& what) { FAIL_CHECK(what); };

private:
    void Look() {
        using namespace Gushmere::Client;
        auto& campaigns = *CampaignManager::Instance();
        if (campaigns.CampaignData() && campaigns.CurrentSaveName == name) {
            seen.push_back(Tell(*campaigns.CampaignData()));
            if (seen.size() > Memory) seen.pop_front();
        }
        // Waits for the disk, because many simulated frames can pass while a save is written in the background.
        SavefileHelper& saves = *SavefileHelper::Instance();
        if (!saves.HasFailedWrites()) saves.FinishWriting();
        std::error_code none;
        const std::string user = std::to_string(saves.GetUserID());
        const auto time = std::filesystem::last_write_time(folder / user / "campaignsaves" / (name + ".bytes"), none);
        if (none || time == last) return;
        last = time;
        ++Saves;
        const auto save = saves.LoadCampaign(name);
        REQUIRE(save);
        // A background save may be slightly older than what the screen shows, so earlier states are accepted too.
        if (!seen.empty() && std::ranges::count(seen, Tell(*save->CampaignData)) == 0) {
            Tells("a save doesn't match any recent state of the campaign");
        }
        const StorageLimits is(*save);
        if (before && before->Occasion == is.Occasion && before->DeepLevel == is.DeepLevel &&
            before->IsInLevel == is.IsInLevel) {
            Compare(*before, is);
        }
        before = is;
    }

    struct StorageLimits {
        explicit StorageLimits(const Gushmere::Client::CampaignSave& save) {
            const auto& data = *save.CampaignData;
            auto player = data.Tenants.front();
            Money = player.Money();
            Stocks = player.Stocks;
            Occasion = data.Occasion;
            DeepLevel = data.LastDeepModeOccasion;
            IsInLevel = save.LevelProgressData.has_value();
            Bought = player.OwnedUpgrades.size() + player.PurchasedSaloonOfferIDs.size();
            Loan = player.LoanUnits;
            for (const auto& [name, count] : player.Artifacts) Artifacts += count;
            player.SetMoney(0);
            Base::BinaryWriter all;
            Write(all, player);
            all.UInt64(data.DiceSeed);
            all.Int32(data.DiceGamesPlayed);
            all.Int32(save.higherLowerIndex);
            all.Int32(save.higherLowerOccasion);
            all.Bool(data.HigherLowerPlayed);
            all.Int32(static_cast<int>(data.EstatesDrilledForWater.size()));
            all.Int32(data.EndgameStocks);
            Rest = all.Take();
        }
        int Money, Stocks, Occasion, DeepLevel, Loan, Artifacts = 0;
        bool IsInLevel;
        size_t Bought;
        Base::Bytes Rest;
    };

    static Base::Bytes Tell(const Gushmere::Campaign::CampaignData& data) {
        Base::BinaryWriter all;
        Write(all, data);
        return all.Take();
    }
    void Compare(const StorageLimits& was, const StorageLimits& is) const {
        if (was.Money != is.Money && was.Rest == is.Rest) {
            Tells("only the money changed between two saves: $" + std::to_string(is.Money - was.Money));
        }
        const bool hasTraded =
            was.Stocks != is.Stocks || was.Loan != is.Loan || was.Artifacts != is.Artifacts || was.Bought < is.Bought;
        if (hasTraded && was.Money == is.Money)
            Tells("something was bought or sold between two saves, but the money didn't change");
    }

    const std::string name;
    const std::filesystem::path folder;
    std::filesystem::file_time_type last{};
    static constexpr size_t Memory = 200;  // the number of frames whose states are remembered
    std::deque<Base::Bytes> seen;          // the recent states of the open campaign
    Base::Subscription frames;
    std::optional<StorageLimits> before;
};
