#pragma once
#include <nlohmann/json.hpp>
#include <random>
#include <string>
#include <vector>

#include "client/app/LoadingScreenManager.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "tests/client/journeys/Purse.hpp"
#include "tests/client/journeys/Tourist.hpp"

// Wherever a player could stand in the town, in whole campaigns that the rules alone have played.
struct TownMoment {
    std::string Campaign;
    Base::Bytes Data;
};
inline std::vector<TownMoment> GatherMoments(int seeds) {
    using namespace Gushmere;
    ClientGame game;
    std::vector<TownMoment> moments;
    for (const char* name :
         {"gushmere", "gushmere_expert", "vantrel", "vantrel_expert", "underground", "underground_expert"}) {
        for (int seed = 1; seed <= seeds; ++seed) {
            Campaign::ScriptedCampaignOptions options;
            options.Seed = seed;
            options.Bids = seed % 2 == 0;
            options.Profits = {seed % 3 == 0 ? -4000 : 9000, seed * 2500 + 3000};
            options.Depths = {3000};
            options.FindsTreasures = true;
            options.BetweenSteps = [&](const Campaign::CampaignData& data) {
                Base::BinaryWriter bytes;
                Write(bytes, data);
                moments.push_back({name, bytes.Take()});
            };
            Campaign::PlayScripted(
                *Client::CampaignManager::CreateCampaign(Client::CampaignManager::Instance()->FindCampaign(name), 1, "")
                     .Campaign,
                options);
        }
    }
    return moments;
}

// Somebody who presses whatever there is.
struct Child : Tourist {
    explicit Child(unsigned seed) : random(seed), purse(App) {}

    int Any(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

    void Begin(const TownMoment& moment) {
        using namespace Gushmere;
        if (Engine::Scene* open = App.GetScenes().front(); open != &App.GetOverlay()) open->Close();
        Hand.Step();
        Client::CampaignSave save;
        Base::BinaryReader reader(moment.Data);
        save.CampaignData = Campaign::ReadCampaignData(reader);
        Campaign::BindDefinition(*save.CampaignData, Campaigns.FindCampaign(moment.Campaign));
        purse.Forget();
        REQUIRE(Client::SavefileHelper::Instance()->SaveCampaign(save, "mine"));
        Done.clear();
        Return(Any(4) == 0 && save.CampaignData->Occasion > 1);
    }
    void Return(bool levelPlayed) {
        REQUIRE(Campaigns.LoadCampaign("mine"));
        Scenes.Reset({Gushmere::Client::GameType::Campaign});
        Scenes.levelPlayed = levelPlayed;
        OpenTown();
    }
    // The game ends without a word, and only what was on the disk counts.
    void Die() {
        const auto saves = App.Options.UserFolder / "userdata/0/campaignsaves", kept = App.Options.UserFolder / "kept";
        constexpr auto anew = std::filesystem::copy_options::overwrite_existing;
        std::filesystem::create_directories(kept);
        std::filesystem::copy(saves, kept, anew);
        for (Engine::Scene* open : App.GetScenes()) {
            if (open != &App.GetOverlay()) open->Close();
        }
        Gushmere::Client::LoadingScreenManager::Deactivate();
        Hand.Step();
        std::filesystem::copy(kept, saves, anew);
        Note("died");
        Return(false);
    }
    bool IsInTown() const {
        const auto* town = App.FindScene("town");
        return town && town->IsActive() && !town->IsClosing();
    }

    std::vector<Engine::Touchable*> GetTouchables() {
        std::vector<Engine::Touchable*> found;
        for (Engine::Scene* scene : App.GetScenes()) {
            if (!scene->IsActive()) continue;
            for (auto* one : scene->GetRoot().GetAllBelow<Engine::Touchable>()) {
                if (one->GetNode().IsActiveInScene() && one->IsInteractable() && IsOnTop(*one)) found.push_back(one);
            }
        }
        return found;
    }
    void PressAnything() {
        const int what = Any(100);
        if (what < 3) return Note("Escape"), Hand.Type(Engine::Key::Escape);
        if (what < 5) return Note("Space"), Hand.Type(Engine::Key::Space);
        if (what < 6) {
            constexpr int Sizes[][2] = {{960, 540}, {1280, 540}, {800, 600}, {1600, 900}};
            const auto& size = Sizes[Any(4)];
            App.Screen.Width = size[0];
            App.Screen.Height = size[1];
            App.Screen.SafeArea = {{0, 0}, {static_cast<float>(size[0]), static_cast<float>(size[1])}};
            return Note("resized");
        }
        const auto things = GetTouchables();
        if (what < 75 && !things.empty()) {
            const auto& one = things[static_cast<size_t>(Any(static_cast<int>(things.size())))]->GetNode();
            if (one.GetId() == "saveAndQuit" && Any(10) > 0) return;
            Note(one.GetPath());
            return Hand.Click(*App.Pointers.WhereIs(one));
        }
        const Engine::PixelPoint point{static_cast<float>(Any(App.Screen.Width)),
                                       static_cast<float>(Any(App.Screen.Height))};
        Note(std::to_string(static_cast<int>(point.X)) + "," + std::to_string(static_cast<int>(point.Y)));
        if (what < 95) return Hand.Click(point);
        Hand.Drag(point, {static_cast<float>(Any(App.Screen.Width)), point.Y}, 3);
    }
    void Note(std::string what) {
        Done.push_back(std::move(what));
        if (Done.size() > 25) Done.erase(Done.begin());
    }

    // Until the street is free again, or left for good; false where that can't be done.
    bool GoHome() {
        for (int i = 0; i < 400 && IsInTown() && !Street().IsCalm(); ++i) {
            if (Any(4) == 0 && Gushmere::Client::DeactivateWithEscape::AnyInStack()) {
                Hand.Type(Engine::Key::Escape);
            } else if (!PressAny({"okButton", "yesButton", "balanceCancelButton", "leaveButton", "exitButton",
                                  "closeButton", "close", "quitButton", "returnButton", "continueButton", "startButton",
                                  "nextButton", "submissionButton", "navButton", "throwButton", "nextRoundButton",
                                  "resume"}) &&
                       Street().GetOpenScreen()) {
                PlayScreen(*Street().GetOpenScreen());  // nobody may leave an auction before he has land
            }
            Hand.Wait(0.5f);
        }
        return !IsInTown() || Street().IsCalm();
    }

    std::string Tell() const {
        std::string all;
        for (const auto& one : Done) all += one + "\n";
        return all;
    }
    std::vector<std::string> Done;
    std::mt19937 random;
    Purse purse;
};
