#pragma once
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/level/LevelView.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/input/ClickGuard.hpp"
#include "tests/client/ClientGame.hpp"

// A game for tests that play levels. Set the input in `Scenes`, then open the level:
//
//   struct Miner : LevelGame {
//       Miner() { Scenes.HandOver.LevelGenInput = SomeLand(); OpenLevel(); }
//   };
struct LevelGame : ClientGame {
    using ClientGame::ClientGame;
    static Gushmere::LevelGenInput SomeLand(int money = 5000) {
        Gushmere::LevelGenInput land;
        land.Seed = 7;
        land.StartingMoney = money;
        land.OilSupply = 20000;
        land.Province = "fertile";
        return land;
    }
    void OpenLevel() {
        Scene = &Scenes.LoadLevel();
        Hand.Step(3);
        Engine::ClickGuard::Of(App).Forget();
    }
    // Simulates frames that are slower than the disk. Results are only sent once they have been saved.
    void StepAndSave(int frames) {
        for (int i = 0; i < frames; ++i) {
            Gushmere::Client::SavefileHelper::Instance()->FinishWriting();
            Hand.Step();
        }
    }
    void EndLevel() {
        Gushmere::Level& level = TheLevel();
        level.SetCalendarStopped(false);  // in case a lesson has stopped the calendar, which would prevent the end
        level.EndNow();
        while (!level.Data().Done) level.DoTick();
    }
    // The level that is currently open.
    Gushmere::Client::LevelScript& Script() { return Gushmere::Client::LevelScript::Of(*App.FindScene("level")); }
    Gushmere::Level& TheLevel() { return *Script().level; }
    Gushmere::LevelData& Data() { return TheLevel().Data(); }
    Engine::Vec2 ToWorld(Gushmere::GamePosition at) {
        return Gushmere::Client::GushmereHelper::Of(*App.FindScene("level")).ToWorldPosition(at);
    }

    Gushmere::Client::SceneSwitcher& Scenes = *Gushmere::Client::SceneSwitcher::Instance();
    Engine::Scene* Scene = nullptr;  // the scene that OpenLevel has opened last
};
