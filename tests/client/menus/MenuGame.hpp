#pragma once
#include <map>
#include <string>

#include "client/app/SceneSwitcher.hpp"
#include "client/level/LevelScript.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/LevelHash.hpp"
#include "tests/client/ServedGame.hpp"

// A game at its main menu. A click only counts if it hits something visible.
struct MenuGame : ServedGame {
    MenuGame() { App.OpenScene("main_menu"); }
    void Press(const std::string& id) {
        CAPTURE(id);
        CAPTURE(GetLines());
        Hand.Wait(0.6f);
        REQUIRE_NOTHROW(Hand.Click(id));
        Hand.Step(3);
    }
    bool IsShown(const char* id) {
        try {
            return Hand.Find(id).IsActiveInScene();
        } catch (const std::exception&) {  // Find throws an exception if the element is hidden
            return false;
        }
    }
    std::string TextOf(const char* id) { return Hand.Find(id).Require<Engine::Label>().Text; }
    Gushmere::Level& Played() { return *Gushmere::Client::LevelScript::Of(*App.FindScene("level")).level; }

    // Saves the running level, plays it for 300 more frames, and returns to the menu. Returns a hash of the level's
    // state for each tick played, so that a test can check that the saved level continues identically.
    std::map<int, uint64_t> LeaveLevel(Gushmere::Client::SingleGameSaveType type) {
        using namespace Gushmere::Client;
        REQUIRE(LevelScript::Of(*App.FindScene("level")).SaveLevelProgress());
        const auto save = Saves.LoadSingleGameSave(type);
        REQUIRE(save);
        std::map<int, uint64_t> further;
        for (int i = 0; i < 300; ++i) {
            further[Played().Data().CurrentTick] = HashLevel(Played().Data());
            Hand.Step();
        }
        SceneSwitcher::Instance()->LoadMenu(MenuState::START);
        REQUIRE(Reaches("main_menu"));
        REQUIRE(Saves.SaveSingleGameSave(*save));
        return further;
    }

    Gushmere::Client::SavefileHelper& Saves = *Gushmere::Client::SavefileHelper::Instance();
};
