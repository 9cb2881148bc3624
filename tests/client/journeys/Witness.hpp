#pragma once
#include <cmath>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "client/app/GameKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/level/LevelScript.hpp"
#include "core/level/LevelHash.hpp"
#include "core/level/Replay.hpp"
#include "tests/client/journeys/Cashier.hpp"
#include "tools/gallery/game/level/School.hpp"

// Checks the open level in every frame: nothing costs money while the level is paused, announcements are true, the
// recording matches what happened, and the result is added to the player's money.
class Witness {
public:
    Witness(Life& life, Engine::App& app)
        : life(life), app(app), frames(app.FrameBegan.Subscribe([this](auto&, float) { Look(); })) {}

    void Look() {
        using namespace Gushmere;
        if (level && !isEnded && level->Data().Done) {  // the level has just ended; its scene may already be closed
            isEnded = true;
            CheckPromises();
            CheckEnd();
            CheckPurse();
            cashier.ReadReport();
        }
        CountPurse();
        Engine::Scene* scene = app.FindScene("level");
        if (!scene || !scene->IsActive() || scene->IsClosing()) return;
        const auto now = Client::LevelScript::Of(*scene).level;
        if (!now) return;
        if (now != level && now != watched) {
            watched = now->IsReplay ? now : nullptr;
            if (std::exchange(life.WantsToWatch, false) && !now->IsReplay) {
                life.Fault("a recording was requested, but a normal level opened");
            }
        }
        if (now->IsReplay) return;
        if (now != level) {
            level = now;
            last = See();
            isEnded = level->Data().Done;
            cashier.Open(level);
            return;
        }
        if (isEnded) return;
        CheckPromises();
        cashier.Look();
    }

private:
    struct Sight {
        std::vector<Gushmere::ResourceType> Products;
        double Interest = 0;
        double Payback = 0;
        int Month = 0, LastMonth = 0;
        bool IsHeld = false;
    };

    void CheckPromises() {
        const Sight was = std::exchange(last, See());
        if (was.IsHeld && last.IsHeld) {
            if (was.Products != last.Products)
                life.Fault("a buyer switched to another product while the calendar was stopped");
            if (was.Interest != last.Interest) life.Fault("interest was charged while the calendar was stopped");
        }
        if (last.Payback < was.Payback) life.Fault("the refund for giving the land back early became smaller");
        if (last.Payback > 0 && was.Payback == 0 && was.Month >= was.LastMonth) {
            life.Fault("there was a refund for giving the land back in its last month");
        }
    }

    Sight See() const {
        Sight seen;
        const auto& data = level->Data();
        for (const auto& company : data.Companies) seen.Products.push_back(company.CurrentProduct);
        seen.Interest = data.Interest.Double();
        if (level->Stats) seen.Payback = level->Stats->LandLeasePayback.Double();
        seen.Month = level->CurrentDate().Month;
        seen.LastMonth = data.LastMonth;
        seen.IsHeld = level->IsTimeHeld();
        return seen;
    }

    // Remembers the player's money during the level, and the debt that the bank will deduct afterwards.
    void CountPurse() {
        using namespace Gushmere::Client;
        purse.reset();
        const auto* data = CampaignManager::Instance()->CampaignData();
        const auto* scene = app.FindScene("level");
        if (!data || !scene || GameKind::Now().Type != GameType::Campaign) return;
        int owned = 0;
        for (const auto& tenant : data->Tenants) owned += tenant.Away ? 0 : tenant.Stocks;
        if (owned > 100)
            life.Fault("the players own more than 100 % of the town's shares", std::to_string(owned) + " %");
        const auto& player = data->Tenants.front();
        const bool isPaidBack = !data->IsPlayingBonusIsland && !GameKind::Now().DeepMode;
        const int debt = isPaidBack ? data->GetTenantDebt(player) : 0;
        purse = {player.Money(), debt, data->Occasion};
    }
    // Checks that the player's money has changed by the amount in the report.
    void CheckPurse() {
        using namespace Gushmere::Client;
        const auto* data = CampaignManager::Instance()->CampaignData();
        if (!purse || !data || !level->ReplayRecordingEnabled) return;
        const int64_t profit = level->Stats ? level->Stats->CalcMoneyEarned() : GetShare(*data);
        const int64_t due = int64_t{purse->Money} - purse->Debt + profit;
        const int money = data->Tenants.front().Money();
        if (money == due) return;
        life.Fault("the player's money after a level doesn't match its profit",
                   "$" + std::to_string(money) + " instead of $" + std::to_string(due) + ", year " +
                       std::to_string(purse->Year));
    }
    // Returns the player's share of the reward for reaching a depth, which is divided among all who reached it.
    int64_t GetShare(const Gushmere::Campaign::CampaignData& data) {
        const double reward = level->DeepModeStats->DeepModeEndReachedBonus.Double();
        const double share = data.Tenants.front().LastProfit;
        for (size_t sharers = 1; sharers <= data.Tenants.size(); ++sharers) {
            if (std::abs(share * static_cast<double>(sharers) - reward) < 1) return static_cast<int64_t>(share);
        }
        life.Fault("the reward for a depth wasn't divided equally",
                   std::to_string(share) + " of " + std::to_string(reward));
        return static_cast<int64_t>(share);
    }

    void CheckEnd() {
        using namespace Gushmere;
        ++life.Levels;
        if (Client::GameKind::Now().IsCampaign())
            life.News.insert(Client::CampaignManager::Instance()->CurrentSaveName);
        // True if the player kept the land until the end of the lease.
        const bool isWhole = level->CurrentTime() > level->MonthEndTime(level->Data().LastMonth);
        if (Client::GameKind::Now().IsCampaign() && !level->ReplayRecordingEnabled && isWhole) {
            life.Fault("a level lasted the whole year, but wasn't recorded and doesn't count");
        }
        if (!level->ReplayRecordingEnabled || !level->Replay) return;
        const int earned = level->Stats ? level->Stats->CalcMoneyEarned() : 0;
        try {
            const auto replay =
                Replay::FromData(std::make_shared<ReplayData>(*level->Replay), level->Data().EstatePrice);
            replay->DoTicksUntilLevelDone();
            const auto& again = replay->Level();
            const int second = again.Stats ? again.Stats->CalcMoneyEarned() : 0;
            if (second != earned || again.Data().Money != level->Data().Money) {
                life.Fault("a level's recording gives a different profit when it is replayed",
                           "$" + std::to_string(earned) + " when played, $" + std::to_string(second) +
                               " when replayed; " + FirstDifference(again.Data(), level->Data()));
            }
        } catch (const std::exception& error) {
            life.Fault("a level's recording can't be replayed", error.what());
        }
    }

    Life& life;
    Engine::App& app;
    std::shared_ptr<Gushmere::Level> level, watched;
    struct Funds {
        int Money = 0, Debt = 0, Year = 0;
    };
    std::optional<Funds> purse;
    Sight last;
    Cashier cashier{life};
    bool isEnded = false;
    Base::Subscription frames;
};
