#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "client/level/LevelScript.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "engine/ui/Button.hpp"
#include "tests/client/TownGame.hpp"

// Somebody who plays a whole campaign by touch. He follows the arrows, presses what leads on, and knows nothing else.
// Levels are played at full speed by the rules of thumb of core/player.
struct Tourist : TownGame {
    using TownGame::TownGame;

    // All that a finger can press now, from the front to the back.
    std::vector<Engine::Button*> GetButtons() {
        std::vector<Engine::Button*> found;
        const auto scenes = App.GetScenes();
        for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene) {
            if (!(*scene)->IsActive()) continue;
            for (Engine::Button* button : (*scene)->GetRoot().GetAllBelow<Engine::Button>()) {
                if (button->GetNode().IsActiveInScene() && button->Interactable && IsOnTop(*button))
                    found.push_back(button);
            }
        }
        return found;
    }
    bool IsOnTop(const Engine::Component& wanted) {
        const auto point = App.Pointers.WhereIs(wanted.GetNode());
        if (!point) return false;
        const auto& hits = App.Renderer.HitTest(*point);
        const Engine::Node* at = hits.empty() ? nullptr : hits.front().At;
        while (at && at != &wanted.GetNode()) at = at->GetParent();
        return at != nullptr;
    }
    void Touch(const Engine::Component& thing) {
        Hand.Click(*App.Pointers.WhereIs(thing.GetNode()));
        Hand.Wait(0.3f);
    }
    // The first of these that can be pressed.
    bool PressAny(std::initializer_list<std::string_view> ids) {
        const auto buttons = GetButtons();
        for (const std::string_view id : ids) {
            const auto found =
                std::ranges::find_if(buttons, [&](const auto* one) { return one->GetNode().GetId() == id; });
            if (found == buttons.end()) continue;
            Last = id;
            Touch(**found);
            return true;
        }
        return false;
    }

    // One thing that a player does. Answers false when there is nothing to do but wait.
    bool Act() {
        if (auto* level = App.FindScene("level"); level && level->IsActive()) return PlayLand(*level);
        if (App.FindScene("report/excerpt")) return PressAny({"leaveButton"});
        if (PressAny({"okButton", "yesButton", "balanceCancelButton"})) return true;
        auto* town = App.FindScene("town");
        if (!town || !town->IsActive()) return false;
        if (auto* screen = Street().GetOpenScreen()) return PlayScreen(*screen);
        return FollowArrow();
    }
    bool PlayLand(Engine::Scene& scene) {
        Gushmere::Level& level = *Gushmere::Client::LevelScript::Of(scene).level;
        if (level.Data().Done) return false;
        ++Levels;
        Gushmere::PlayLevel(level, *Gushmere::FindPlayStyle("sound"));
        Hand.Wait(1);
        return true;
    }
    bool PlayScreen(Gushmere::Client::TownScreen& screen) {
        ++Presses;
        if (PressAny({"startButton", "continueButton", "returnButton"})) return true;
        // The clock's price falls: who waits pays less, or nothing.
        if (Presses % 4 == 0 && PressAny({"playerButton"})) return true;
        if (PressAny({"submissionButton", "confirmButton", "navButton", "close", "closeButton"}))
            return Waited = 0, true;
        if (Waited == 3 && PressAny({"allInButton"})) return ++Waited, true;
        // He leaves when there is nothing more to do.
        if (++Waited > 30 && PressAny({"leaveButton", "exitButton"})) return Waited = 0, true;
        auto* auction = dynamic_cast<Gushmere::Client::LandAuction*>(&screen);
        if (!auction || Player().HasEstate()) return false;
        const auto free = std::ranges::find_if(Data().Estates, [&](const auto& estate) {
            return !estate.Played() && estate.Price == 0 && estate.Province == Data().CurrentProvince();
        });
        if (free == Data().Estates.end()) return false;
        Hand.Click(auction->map->Find(*free)->GetNode().GetPixelPosition());
        Hand.Wait(0.5f);
        return true;
    }
    // Where an arrow points, there he goes; what is marked as new there, he takes.
    bool FollowArrow() {
        using Gushmere::Client::BuildingType;
        if (Street().activePanel != BuildingType::NONE) {
            if (Gushmere::Client::TownState::Now()->NeedsMoney() && PressAny({"plus"})) {
                for (int i = 0; i < 3; ++i) PressAny({"plus"});
                return PressAny({"loanButton"});
            }
            if (PressAny({"confirmButton"})) return true;
            for (Engine::Button* ticket : GetButtons()) {
                const Engine::Node* mark = ticket->GetNode().Find("newIndicator");
                if (!mark || !mark->IsActiveInScene()) continue;
                Touch(*ticket);
                return true;
            }
            return PressAny({"exitButton"});
        }
        auto& jill = *Street().GetJill();
        if (jill.StartedLevel) return false;
        if (jill.GetNode().Find("buildingPointer")->IsActive()) {
            Last = "wagon";
            Touch(jill);
            return true;
        }
        for (const BuildingType type : {BuildingType::TOWNHALL, BuildingType::BALLOON, BuildingType::BANK}) {
            auto* building = Street().FindBuilding(type);
            if (!building || !building->IsPointerShowing()) continue;
            Last = NameOf(type);
            Touch(*building);
            Hand.Wait(1.5f);
            return true;
        }
        return false;
    }

    // Until the campaign is won or lost; fails where he finds no way on.
    void PlayToTheEnd() {
        OpenTown();
        for (int idle = 0; !IsOver();) {
            idle = Act() ? 0 : idle + 1;
            if (idle > 0) Hand.Wait(0.5f);
            INFO("occasion " << Data().Occasion << ", last touched " << Last << ", scene "
                             << App.GetScenes().back()->GetName());
            INFO(GetLines());
            REQUIRE(Lines.empty());
            std::string pressable;
            if (idle > MostIdle) {
                for (const auto* button : GetButtons()) pressable += button->GetNode().GetPath() + "\n";
            }
            INFO("could press: " << pressable);
            if (idle > MostIdle && std::getenv("LOOK")) Hand.Save(std::string(std::getenv("LOOK")) + "/stuck.png");
            REQUIRE(idle <= MostIdle);
        }
    }
    bool IsOver() {
        return Data().GameOver() || (Data().PlayerWon() && !Data().Campaign->ShouldGiftBonusIslandWhenWon);
    }

    static constexpr int MostIdle = 240;  // half seconds; who sells stocks that nobody wants waits for 90 s
    int Levels = 0, Presses = 0, Waited = 0;
    std::string Last;
};
