#pragma once

#include <filesystem>
#include <optional>

#include "client/campaign/CampaignManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "engine/app/App.hpp"
#include "tests/Test.hpp"

// Watches what is on the disk, where a game that is ended goes on: whoever has paid there has got something for it, and
// whoever has got something has paid.
class Purse {
public:
    explicit Purse(Engine::App& app, const std::string& name = "mine")
        : name(name),
          file(app.Options.UserFolder / ("userdata/0/campaignsaves/" + name + ".bytes")),
          frames(app.FrameBegan.Subscribe([this](auto&, float) { Look(); })) {}

    // The next save is of another campaign.
    void Forget() {
        before.reset();
        last = {};
    }
    int Saves = 0;

    // Two saves, one made right after the other.
    static void Compare(const Gushmere::Client::CampaignSave& before, const Gushmere::Client::CampaignSave& after) {
        const Holdings was(before), is(after);
        if (was.Occasion == is.Occasion && was.DeepLevel == is.DeepLevel && was.IsInLevel == is.IsInLevel)
            Compare(was, is);
    }

private:
    void Look() {
        std::error_code none;
        const auto time = std::filesystem::last_write_time(file, none);
        if (none || time == last) return;
        last = time;
        ++Saves;
        const auto save = Gushmere::Client::SavefileHelper::Instance()->LoadCampaign(name);
        REQUIRE(save);
        const auto* data = Gushmere::Client::CampaignManager::Instance()->CampaignData();
        if (data) CHECK_MESSAGE(Tell(*save->CampaignData) == Tell(*data), "what followed a save at once isn't in it");
        if (before) Compare(*before, *save);
        before = save;
    }

    struct Holdings {
        explicit Holdings(const Gushmere::Client::CampaignSave& save) {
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
    static void Compare(const Holdings& was, const Holdings& is) {
        CAPTURE(was.Money);
        CAPTURE(is.Money);
        CAPTURE(is.Occasion);
        if (was.Money != is.Money) CHECK_MESSAGE(was.Rest != is.Rest, "paid or was paid for nothing");
        const bool hasTraded =
            was.Stocks != is.Stocks || was.Loan != is.Loan || was.Artifacts != is.Artifacts || was.Bought < is.Bought;
        if (hasTraded) CHECK_MESSAGE(was.Money != is.Money, "got or gave something for nothing");
    }

    const std::string name;
    std::filesystem::path file;
    std::filesystem::file_time_type last{};
    Base::Subscription frames;
    std::optional<Gushmere::Client::CampaignSave> before;
};
