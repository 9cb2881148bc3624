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

// Simulates a player who clicks through a whole campaign: follows the arrows and presses whatever continues the game,
// without any other knowledge. The scripted player of core/player plays the levels at full speed.
struct Tourist : Fingers<TownGame> {
    using Fingers::Fingers;

    // Performs one action. Returns false if the player can only wait.
    bool Act() {
        if (auto* level = App.FindScene("level"); level && level->IsActive()) return PlayLand(*level);
        if (App.FindScene("report/excerpt")) return PressAny({"leaveButton"});
        if (PressAny({"continueObject", "okButton", "yesButton", "balanceCancelButton"})) return true;
        auto* town = App.FindScene("town");
        if (!town || !town->IsActive()) return false;
        if (auto* screen = Street().GetOpenScreen()) return PlayScreen(*screen);
        if (PressAny({"leaveButton"})) return true;  // closes the report on last year
        return RunErrand() || FollowArrow();
    }

    // --- Optional purchases: spends spare money in each building once a year, and repays loans.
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
        // Takes a loan once, even if the player doesn't need the money.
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
        // Buys shares only at every fourth attempt. The price falls in the meantime, but somebody else may buy the
        // shares first.
        if (Presses % 4 == 0 && PressAny({"playerButton"})) return true;
        // Waits until the cards have been dealt.
        if (dynamic_cast<Gushmere::Client::HigherLowerMiniGame*>(&screen) && Waited < 12) return ++Waited, false;
        if (PressAny({"skipButton", "skipOverlay", "nextButton", "continueRecapButton", "submissionButton",
                      "confirmButton", "navButton", "close", "closeButton"}))
            return Waited = 0, true;
        if (Waited == 3 && PressAny({"allInButton"})) return ++Waited, true;
        // Closes an open scroll after a while, because the auction is paused while a scroll is open.
        for (const auto* scroll : screen.GetNode().GetAllBelow<Gushmere::Client::AuctionScroll>())
            if (Waited > 3 && scroll->isOpen() && PressAny({"tab"})) return Waited = 0, true;
        // Leaves the screen when nothing has been possible for a while.
        if (++Waited > 30 && PressAny({"leaveButton", "exitButton"})) return Waited = 0, true;
        auto* auction = dynamic_cast<Gushmere::Client::LandAuction*>(&screen);
        if (!auction || Player().HasEstate()) return false;
        std::vector<const Gushmere::Campaign::Estate*> land;
        for (const auto& estate : Data().Estates) {
            if (!estate.Played() && estate.Price == 0 && estate.Province == Data().CurrentProvince())
                land.push_back(&estate);
        }
        if (land.empty()) return false;
        // Chooses another land each time, in case the previous bid was refused.
        const auto* free = land[static_cast<size_t>(Tries++) % land.size()];
        Hand.Click(auction->map->Find(*free)->GetNode().GetPixelPosition());
        Hand.Wait(0.5f);
        return true;
    }
    // Enters the building to which an arrow points, and buys items that are marked as new.
    bool FollowArrow() {
        using Gushmere::Client::BuildingType;
        if (Street().activePanel != BuildingType::NONE) {
            return BuyNewOffers(Gushmere::Client::TownState::Now()->NeedsMoney());
        }
        auto& jill = *Street().GetJill();
        if (jill.StartedLevel || !Street().IsCalm()) return false;  // waits until everybody has finished speaking
        if (jill.GetNode().Find("buildingPointer")->IsActive()) {
            Last = "wagon";
            Touch(jill);
            return true;
        }
        // Visits the first of these buildings that has an arrow above it. The bank has one if the player needs a loan.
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

    // Plays until the campaign is won or lost. The test fails if there is no way to continue.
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

    static constexpr int MostIdle = 240;  // in half seconds; an auction of shares without bids takes up to 90 s
    const Gushmere::Client::TownScreen* Shown = nullptr;
    int Levels = 0, Presses = 0, Waited = 0, Tries = 0;

    bool RunsErrands = false, IsShopping = false, Asked = false;
    int Year = 0, Door = 1, Ticket = 1, Knocks = 0;
    int Bought = 0, Borrowed = 0, Repaid = 0, Games = 0, Traded = 0;
};
