#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "client/foundation/widgets/AuctionScroll.hpp"
#include "client/level/LevelScript.hpp"
#include "client/screens/games/HigherLowerMiniGame.hpp"
#include "client/screens/land/LandAuction.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "tests/client/TownGame.hpp"
#include "tests/client/journeys/Fingers.hpp"

// Somebody who plays a whole campaign by touch. He follows the arrows, presses what leads on, and knows nothing else.
// Levels are played at full speed by the rules of thumb of core/player.
struct Tourist : Fingers<TownGame> {
    using Fingers::Fingers;

    // One thing that a player does. Answers false when there is nothing to do but wait.
    bool Act() {
        if (auto* level = App.FindScene("level"); level && level->IsActive()) return PlayLand(*level);
        if (App.FindScene("report/excerpt")) return PressAny({"leaveButton"});
        if (PressAny({"continueObject", "okButton", "yesButton", "balanceCancelButton"})) return true;
        auto* town = App.FindScene("town");
        if (!town || !town->IsActive()) return false;
        if (auto* screen = Street().GetOpenScreen()) return PlayScreen(*screen);
        if (PressAny({"leaveButton"})) return true;  // last year's report
        return RunErrand() || FollowArrow();
    }

    // --- What nobody has to do: who can spare it spends it at each door, once a year, and pays back what he owes.
    bool RunErrand() {
        using Gushmere::Client::BuildingType;
        if (!RunsErrands) return false;
        if (std::exchange(Year, Data().Occasion) != Data().Occasion) Door = Ticket = 1, Knocks = 0;
        if (Street().activePanel != BuildingType::NONE) return IsShopping && TakeTicket();
        IsShopping = false;
        const bool isRich = Player().Money() > 3 * Data().ActivePlayerLevelStartingMoney();
        if (!isRich || !Street().IsCalm() || Gushmere::Client::TownState::Now()->NeedsMoney()) return false;
        for (; Door <= static_cast<int>(Gushmere::Campaign::TownBuildings.size()); ++Door, Ticket = 1, Knocks = 0) {
            const auto type = static_cast<BuildingType>(Door);
            auto* building = Street().FindBuilding(type);
            const bool isOfficial = type == BuildingType::TOWNHALL || type == BuildingType::BALLOON;
            if (isOfficial || !building || !building->IsConstructed() || Ticket > 9 || ++Knocks > 9) continue;
            IsShopping = true;
            Last = Gushmere::Client::NameOf(type);
            Touch(*building);
            Hand.Wait(1.5f);
            return true;
        }
        return false;
    }
    bool TakeTicket() {
        const auto buttons = GetButtons();
        if (PressAny({"minus"})) {
            for (int i = 0; i < 9; ++i) PressAny({"minus"});
            Repaid += PressAny({"loanButton"});
            Ticket = 10;
            return true;
        }
        // Once he borrows without need, to see how it is.
        if (Borrowed == 0 && PressAny({"plus"})) {
            Borrowed += PressAny({"loanButton"});
            Ticket = 10;
            return true;
        }
        if (Asked && PressAny({"confirmButton"})) return Asked = false, ++Bought, true;
        const std::string place = "/" + std::to_string(Ticket++ - 1) + "/button";
        for (Engine::Button* one : buttons) {
            if (!one->GetNode().GetPath().ends_with(place)) continue;
            Asked = true;
            Touch(*one);
            return true;
        }
        if (Ticket <= 9) return true;
        Asked = IsShopping = false;
        return PressAny({"exitButton"});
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
        if (std::exchange(Shown, &screen) != &screen) Waited = 0;
        if (PressAny({"startButton", "continueButton", "returnButton"})) return true;
        if (PressAny({"throwButton", "nextRoundButton", "quitButton"})) return ++Games, true;
        if (PressAny({Presses % 2 ? "voteHigher" : "voteLower"})) return ++Games, true;
        if (Traded < Data().Occasion && PressAny({"trade"})) return Traded = Data().Occasion, true;
        // The clock's price falls: who waits pays less, or nothing.
        if (Presses % 4 == 0 && PressAny({"playerButton"})) return true;
        // Cards take a while to be dealt.
        if (dynamic_cast<Gushmere::Client::HigherLowerMiniGame*>(&screen) && Waited < 12) return ++Waited, false;
        if (PressAny({"skipButton", "skipOverlay", "nextButton", "continueRecapButton", "submissionButton",
                      "confirmButton", "navButton", "close", "closeButton"}))
            return Waited = 0, true;
        if (Waited == 3 && PressAny({"allInButton"})) return ++Waited, true;
        // Time stands still until he folds the scroll that he has opened.
        for (const auto* scroll : screen.GetNode().GetAllBelow<Gushmere::Client::AuctionScroll>())
            if (Waited > 3 && scroll->isOpen() && PressAny({"tab"})) return Waited = 0, true;
        // He leaves when there is nothing more to do.
        if (++Waited > 30 && PressAny({"leaveButton", "exitButton"})) return Waited = 0, true;
        auto* auction = dynamic_cast<Gushmere::Client::LandAuction*>(&screen);
        if (!auction || Player().HasEstate()) return false;
        std::vector<const Gushmere::Campaign::Estate*> land;
        for (const auto& estate : Data().Estates) {
            if (!estate.Played() && estate.Price == 0 && estate.Province == Data().CurrentProvince())
                land.push_back(&estate);
        }
        if (land.empty()) return false;
        // Where he is refused he tries the next.
        const auto* free = land[static_cast<size_t>(Tries++) % land.size()];
        Hand.Click(auction->map->Find(*free)->GetNode().GetPixelPosition());
        Hand.Wait(0.5f);
        return true;
    }
    // Where an arrow points, there he goes; what is marked as new there, he takes.
    bool FollowArrow() {
        using Gushmere::Client::BuildingType;
        if (Street().activePanel != BuildingType::NONE) {
            return TakeWhatIsNew(Gushmere::Client::TownState::Now()->NeedsMoney());
        }
        auto& jill = *Street().GetJill();
        if (jill.StartedLevel || !Street().IsCalm()) return false;  // he hears everybody out
        if (jill.GetNode().Find("buildingPointer")->IsActive()) {
            Last = "wagon";
            Touch(jill);
            return true;
        }
        // The bank calls who is short of money for the rest.
        for (const BuildingType type : {BuildingType::BANK, BuildingType::TOWNHALL, BuildingType::BALLOON}) {
            auto* building = Street().FindBuilding(type);
            if (!building || !building->IsPointerShowing()) continue;
            Last = Gushmere::Client::NameOf(type);
            Touch(*building);
            Hand.Wait(1.5f);
            return true;
        }
        return false;
    }

    // Until the campaign is won or lost; fails where he finds no way on.
    void PlayToTheEnd() {
        Scenes.HandOver.Town.IsSameVisit = false;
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
    const Gushmere::Client::TownScreen* Shown = nullptr;
    int Levels = 0, Presses = 0, Waited = 0, Tries = 0;

    bool RunsErrands = false, IsShopping = false, Asked = false;
    int Year = 0, Door = 1, Ticket = 1, Knocks = 0;
    int Bought = 0, Borrowed = 0, Repaid = 0, Games = 0, Traded = 0;
};
