#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/ResourceAmounts.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/UICompanyScript.hpp"
#include "client/hud/menus/LevelIntro.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/level/PlacementMode.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/ui/Button.hpp"
#include "tests/Test.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Panels : LevelGame {
    explicit Panels(const std::function<void(LevelConfig&)>& change = {}, bool isDeep = false) {
        Scenes.HandOver.LevelGenInput = SomeLand();
        Scenes.HandOver.LevelGenInput->Artifact = "crown";
        Scenes.HandOver.DeepModeLevelGenInput =
            DeepModeLevelGenInput{.Seed = 7, .StartingMoney = 5000, .Province = "deepmode"};
        LevelConfig& rules = Scenes.HandOver.LevelConfig.emplace(GetUsualRules(isDeep));
        if (change) change(rules);
        OpenLevel();
        Hand.Wait(0.5f);
    }
    std::vector<UICompanyScript*> Buyers() { return Scene->GetRoot().GetAllBelow<UICompanyScript>(); }
};

}  // namespace

TEST_CASE("Wagons are sent to a buyer with buttons or the wheel, which has positions for none and all") {
    Panels game;
    for (int i = 0; i < 3; ++i) game.TheLevel().BuyWagon(Fix32(20 * i));
    game.Hand.Wait(0.5f);
    UICompanyScript& buyer = *game.Buyers().at(1);
    CHECK(buyer.wagonWheel->GetCount() == 4);
    const int before = WagonsOperating(game.TheLevel().Data(), buyer.Shown());
    REQUIRE(before < 3);
    buyer.wagonUp->Pressed.Raise(*buyer.wagonUp, {});
    CHECK(WagonsOperating(game.TheLevel().Data(), buyer.Shown()) == before + 1);
    game.Hand.Wait(0.5f);
    buyer.wagonWheel->Started.Raise(*buyer.wagonWheel, before + 1);
    buyer.wagonWheel->TurnTo(0);
    // The lowest number of the buyer's wagons in the next frames. Released wagons may soon return, because they look
    // for work again.
    int fewest = 3;
    for (int i = 0; i < 60; ++i) {
        game.Hand.Step();
        fewest = std::min(fewest, WagonsOperating(game.TheLevel().Data(), buyer.Shown()));
    }
    CHECK(fewest == 0);
    CHECK_FALSE(buyer.IsDragging());
    // The longer the button is held, the more wagons are assigned: 1 immediately, 5 after half a second, and 81 after
    // two seconds.
    CHECK(UICompanyScript::WagonAssignedAfterTime(0) == 1);
    CHECK(UICompanyScript::WagonAssignedAfterTime(0.5f) == 5);
    CHECK(UICompanyScript::WagonAssignedAfterTime(2) == 81);
    CHECK(UICompanyScript::GetPriceText(Fix32(1239) / Fix32(1000)) == "¥1.23");
}

TEST_CASE("One click sends one wagon, at any speed and frame rate") {
    for (const float frame : {0.02f, 0.1f, 0.25f, 0.6f}) {
        CAPTURE(frame);
        Panels game;
        for (int i = 0; i < 6; ++i) game.TheLevel().BuyWagon(Fix32(20 * i));
        game.Hand.Wait(0.5f);
        UICompanyScript& buyer = *game.Buyers().at(1);
        const auto count = [&] { return WagonsOperating(game.TheLevel().Data(), buyer.Shown()); };
        const Engine::PixelPoint up = game.Hand.ToPixels(buyer.wagonUp->GetNode().GetWorldPosition());
        const int before = count();
        Engine::Hand slow(game.App, frame);
        slow.Press(up);
        if (frame < 0.25f) slow.Wait(0.2f);
        slow.Release(up);
        CHECK(count() == before + 1);
        game.Hand.Press(up);
        game.Hand.Wait(0.5f);
        game.Hand.Release(up);
        CHECK(count() >= before + 5);  // the number keeps growing while the player holds the button
    }
}

TEST_CASE("Each notch of the mouse wheel changes one wagon of the buyer on whose half of the land the pointer is") {
    Panels game;
    for (int i = 0; i < 3; ++i) game.TheLevel().BuyWagon(Fix32(20 * i));
    for (UICompanyScript* buyer : game.Buyers()) {
        while (WagonsOperating(game.TheLevel().Data(), buyer->Shown()) > 0) {
            buyer->RemoveWagon();
            game.TheLevel().DoTick();
        }
    }
    UICompanyScript& buyer = *game.Buyers().at(1);
    const Engine::PixelPoint wheel = game.Hand.ToPixels(buyer.wagonWheel->GetNode().GetWorldPosition()),
                             land = game.Hand.ToPixels({20, -10}), other = game.Hand.ToPixels({-20, -10});
    const auto count = [&] {
        game.Hand.Wait(0.5f);
        CHECK(buyer.wagonWheel->GetClosest() == WagonsOperating(game.TheLevel().Data(), buyer.Shown()));
        return WagonsOperating(game.TheLevel().Data(), buyer.Shown());
    };
    const int before = count();
    game.Hand.Turn(wheel, 1);
    game.Hand.Turn(land, 1);
    CHECK(count() == before + 2);
    for (int i = 0; i < 4; ++i) game.Hand.Turn(land, -0.25f);  // a touchpad reports parts of a notch
    CHECK(count() == before + 1);
    game.Hand.Turn(other, 1);
    CHECK(count() == before + 1);
    CHECK(WagonsOperating(game.TheLevel().Data(), game.Buyers().at(0)->Shown()) == 1);
    game.Hand.Turn(other, -1);
    Settings::CompanyMousewheel.Set(true);
    game.Hand.Turn(land, 1);
    CHECK(count() == before + 1);

    const auto drag = [&] { game.Hand.Drag(wheel, wheel + Engine::PixelPoint{0, 60}); };
    auto lock = LessonLocks::Of(*game.Scene).Hold({.Wagons = true});
    game.Hand.Step();
    drag();
    CHECK(count() == before + 1);
    lock.reset();
    game.Hand.Step();
    drag();
    CHECK(count() != before + 1);
}

TEST_CASE("A buyer's offer depends on the month, can be accepted once, and excludes the other buyer") {
    Panels game([](LevelConfig& rules) {
        rules.CompanyDealStart = Fix32(900);
        rules.CompanyDealReduction = Fix32(100);
    });
    const double money = game.TheLevel().Data().Money.Double();
    GuyManager& guys = GuyManager::Of(*game.Scene);
    for (UICompanyScript* buyer : game.Buyers()) {
        if (guys.IsPanelOpen()) game.Hand.Click("cancelButton");
        game.Hand.Wait(4);
        game.Hand.Click(buyer->GetNode().Find("deal")->GetPixelPosition());
        game.Hand.Wait(4);
        REQUIRE(guys.IsPanelOpen());
        CHECK((guys.guyPanel == guys.secondaryPanel) == buyer->IsLeft());
        CHECK(FindSpeechWindow(*game.Scene) == guys.guyPanel->Root.Get());  // hints and signs keep clear of it
    }
    CHECK(guys.guyPanel->Dialog->Text.find("¥900") != std::string::npos);
    LevelScript::Of(*game.Scene).SkipTo(800);  // skips to February
    game.Hand.Step();
    CHECK(guys.guyPanel->Dialog->Text.find("¥800") != std::string::npos);
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    CHECK(game.TheLevel().Data().Money.Double() == doctest::Approx(money + 800));
    CHECK_FALSE(guys.IsPanelOpen());
    int locked = 0;
    for (UICompanyScript* buyer : game.Buyers()) locked += buyer->lockedImage->IsActive();
    CHECK(locked == 1);
    CHECK(game.Scene->GetRoot().FindAll("deal").empty());
}

TEST_CASE("The tip of a buyer's price covers neither the wagon counter nor an offer or the toolbar") {
    for (const int offer : {0, 400}) {
        CAPTURE(offer);
        Panels game([&](LevelConfig& rules) { rules.CompanyDealStart = Fix32(offer); });
        if (offer == 0) LevelScript::Of(*game.Scene).SkipTo(5600);  // in November, the surface is near the toolbar
        game.Hand.Wait(4);
        for (UICompanyScript* buyer : game.Buyers()) {
            game.Hand.Move(buyer->board->GetPixelPosition());
            game.Hand.Wait(1);
            REQUIRE(ButtonTipBox::IsOpen(game.App));
            const Engine::Rect tip = Engine::GetScreenArea(*game.App.GetOverlay().Find("buttonTip/tip"));
            std::vector<Engine::Node*> others{&buyer->wagonWheel->GetNode(), &game.Hand.Find("buyRig"),
                                              &game.Hand.Find("calendar")};
            if (offer > 0) others.push_back(buyer->offer->Find("deal/dealAmountText"));
            for (const Engine::Node* other : others) CHECK_FALSE(tip.Overlaps(Engine::GetScreenArea(*other)));
        }
    }
}

TEST_CASE("Clicking an offer while it is being explained works immediately") {
    Panels game([](LevelConfig& rules) { rules.CompanyDealStart = Fix32(100); });
    GuyManager& guys = GuyManager::Of(*game.Scene);
    GuyDialog dialog("mayor", {-70, 0}, {-50, 0});
    dialog.Dialog = "Press it!";
    dialog.HasOkButton = dialog.PauseGame = dialog.AllowsWork = true;
    guys.QueueGuyDialog(std::move(dialog));
    game.Hand.Wait(5);
    REQUIRE(guys.guyPanel->Dialog->Text == "Press it!");
    game.Hand.Click("level/deal");
    game.Hand.Wait(8);
    CHECK(guys.IsPanelOpen());
    CHECK(guys.guyPanel->Dialog->Text.find("¥100") != std::string::npos);
}

TEST_CASE("An expired offer also removes its dialog") {
    Panels game([](LevelConfig& rules) {
        rules.CompanyDealStart = Fix32(100);
        rules.CompanyDealReduction = Fix32(100);
    });
    game.Hand.Click("level/deal");
    game.Hand.Wait(4);
    REQUIRE(GuyManager::Of(*game.Scene).IsPanelOpen());
    LevelScript::Of(*game.Scene).SkipTo(800);
    game.Hand.Step(2);
    CHECK_FALSE(GuyManager::Of(*game.Scene).IsPanelOpen());
}

TEST_CASE("People speak one after the other; a pausing dialog stops the game, and some wait until the end") {
    Panels game;
    GuyManager& guys = GuyManager::Of(*game.Scene);
    std::string order, closed;
    const auto say = [&](const char* who, const char* what, bool last) {
        GuyDialog dialog(who, {-70, 0}, {-50, 0});
        dialog.Dialog = what;
        dialog.HasOkButton = dialog.PauseGame = true;
        dialog.AlwaysLast = last;
        dialog.OnOpenCallback = [&order, what] { order += what; };
        dialog.CloseDialogCallback = [&closed, what] { closed += what; };
        guys.QueueGuyDialog(std::move(dialog));
    };
    say("mayor", "a", false);
    say("fred", "b", true);
    say("mayor", "c", false);
    say("mayor", "c", false);  // ignored, because the same message is already waiting
    for (int i = 0; i < 3; ++i) {
        game.Hand.Wait(5);
        CHECK(game.Scene->IsPaused());
        game.Hand.Click("okButton");
        game.Hand.Step();
        // The game stays paused after the first message, because the next one is by the same speaker.
        CHECK(game.Scene->IsPaused() == (i == 0));
    }
    game.Hand.Wait(5);
    CHECK(order == "acb");
    CHECK_FALSE(guys.HasActivePanel());
    CHECK_THROWS(say("nobody", "d", false));
    // The callback of a queued dialog is always called, even if the dialog is never shown.
    say("mayor", "e", false);
    say("fred", "f", false);
    guys.EmptyQueueAndClosePanel();
    CHECK(closed == "acbfe");
    CHECK(order == "acb");
}

TEST_CASE("A player who continues to work during an explanation loses neither clicks nor text") {
    Panels game;
    game.TheLevel().BuyWagon(Fix32(20));
    game.Hand.Wait(1);
    GuyManager& guys = GuyManager::Of(*game.Scene);
    GuyDialog dialog("mayor", {-70, 0}, {-50, 0});
    dialog.Dialog = "a";
    dialog.HasOkButton = dialog.PauseGame = dialog.UnselectBuyButtons = dialog.AllowsWork = true;
    guys.QueueGuyDialog(std::move(dialog));
    for (int i = 0; i < 40 && !guys.IsPanelOpen(); ++i) game.Hand.Wait(0.25f);
    game.Hand.Wait(1);

    const UICompanyScript& buyer = *game.Buyers().at(1);
    const int operating = WagonsOperating(game.TheLevel().Data(), buyer.Shown());
    game.Hand.Click(game.Hand.ToPixels(buyer.wagonUp->GetNode().GetWorldPosition()));
    CHECK(WagonsOperating(game.TheLevel().Data(), buyer.Shown()) == operating + 1);
    const int wagons = WagonCount(game.TheLevel().Data());
    game.Hand.Click("buyWagon");
    game.Hand.Wait(1);
    game.Hand.Click(Engine::Vec2{2, 1});
    game.Hand.Wait(1);
    CHECK(WagonCount(game.TheLevel().Data()) == wagons + 1);
    CHECK(guys.IsPanelOpen());
    CHECK(game.Scene->IsPaused());

    PlacementMode::Of(*game.Scene).End();
    game.Hand.Wait(8);
    game.Hand.Click(Engine::Vec2{20, -14});
    CHECK(guys.IsPanelOpen());
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    CHECK_FALSE(guys.IsPanelOpen());
}

TEST_CASE("A found artefact leaves the ground with a sound") {
    Panels game;
    REQUIRE(game.TheLevel().Data().Artifacts.Count() == 1);
    LevelArtifact& crown = game.TheLevel().Data().Artifacts[0];
    crown.ArtifactPickedUp.Raise(game.TheLevel(), {crown});
    game.Hand.Step(2);
    CHECK(game.Scene->GetRoot().FindAll("artifact").empty());
    CHECK(game.TakeLines("Missing sprite") == 0);
}

TEST_CASE("The calendar pauses the game, crosses out past months and offers to return the others") {
    Panels game;
    Level& level = game.TheLevel();
    LevelScript::Of(*game.Scene).SkipTo(1500);
    const int month = level.CurrentDate().Month;
    REQUIRE(month > 1);
    game.Hand.Click("hud/calendar");
    game.Hand.Step(2);
    CHECK(game.Scene->IsPaused());
    const auto isCrossed = [&](int one) {
        return game.Hand.Find("months").Find(std::to_string(one))->Find("cross")->IsActive();
    };
    CHECK(isCrossed(month - 1));
    CHECK_FALSE(isCrossed(month));
    const int last = level.Data().LastMonth;
    const auto answer = [&](const char* question, const char* button) {
        game.Hand.Click(question);
        game.Hand.Step(2);
        game.Hand.Click(button);
        game.Hand.Step(2);
    };
    answer("withdrawLease", "cancelButton");
    CHECK(level.Data().LastMonth == last);
    answer("withdrawLease", "okButton");
    CHECK(level.Data().LastMonth == month);
    answer("endNow", "cancelButton");
    CHECK(game.Scene->IsPaused());
    answer("endNow", "okButton");
    CHECK_FALSE(game.Scene->IsPaused());
}

TEST_CASE("Remaining months can be returned once, from the calendar or the pause menu, but never the last month") {
    struct Case {
        const char* Name;
        bool GivesBack, IsLast;
        int Refund;
    };
    for (const Case& one : {Case{"pause menu", false, false, 1}, Case{"calendar first", true, false, 1},
                            Case{"last month of a short year", false, true, 0}}) {
        CAPTURE(one.Name);
        Panels game([](LevelConfig& rules) { rules.LastMonth = 6; });
        Level& level = game.TheLevel();
        level.Data().EstatePrice = 1200;
        while (level.CurrentDate().Month < (one.IsLast ? 6 : 3)) level.DoTick();
        const Fix64 promised = level.LandLeaseValueRemaining();
        const auto press = [&](const char* menu, const char* button) {
            MenuListener::Of(*game.Scene).OpenMenu(menu);
            game.Hand.Step(2);
            game.Hand.Click(button);
            game.Hand.Step(2);
            game.Hand.Click("okButton");
            game.Hand.Step(2);
            MenuListener::Of(*game.Scene).CloseAll();
        };
        if (one.GivesBack) {
            press("calendarMenu", "withdrawLease");
            level.Data().ExtraTime = Fix32(60);  // extra time that was bought with a diamond
            while (level.CurrentDate().Month < 4) level.DoTick();
        }
        press("pauseMenu", "endLevel");
        CHECK(level.Stats->LandLeasePayback == promised * Fix64(one.Refund));
    }
}

TEST_CASE("An intro pauses the level until the player begins, and shows its resources") {
    Panels game;
    CHECK_FALSE(game.Scene->IsPaused());
    SceneSwitcher::Instance()->HandOver.Kind = {GameType::Challenge};
    game.Scene = &SceneSwitcher::Instance()->LoadLevel();
    game.Hand.Step(2);
    CHECK(game.Scene->IsPaused());
    const std::string& price = game.Scene->GetRoot().GetAllBelow<UICompanyScript>().at(0)->priceText->Text;
    CHECK(price == "");
    game.Hand.Click("startButton");
    game.Hand.Wait(0.5f);
    CHECK_FALSE(game.Scene->IsPaused());
    CHECK(price.starts_with("¥"));
    CHECK(GetResourceLevel(20, {10, 30}) == 2);
    CHECK(GetResourceLevel(30, {10, 30}) == 4);
    CHECK(GetResourceLevel(7, {7, 7}) == 4);
    CHECK(GetResourceLevel(90, {10, 30}) == 4);
}

TEST_CASE("A replay's caption names a day, a period or a year") {
    ClientGame game;
    using namespace std::chrono;
    const ReplayInfo::Time start = sys_days{year{2024} / 3 / 4};
    CHECK(ReplayInfo::CreateChallengeInfo("Anna", start, start + hours(24)).GetText() == "Challenge of 4 Mar");
    CHECK(ReplayInfo::CreateChallengeInfo("Anna", start, start + hours(25)).GetText() == "Challenge, 4 Mar to 5 Mar");
    CHECK(ReplayInfo::CreateChallengeInfo("Anna", start, start + hours(48)).GetText() == "Challenge, 4 Mar to 5 Mar");
    CHECK(ReplayInfo::CreateMultiplayerInfo("Anna", 3).GetText() == "Online campaign, year 1903");
    CHECK(ReplayInfo::CreateMPSingleLevelInfo("Anna").GetText().empty());
}

TEST_CASE("Deep mode: the report opens when the run is over, which only the player's conclusion ends") {
    Panels game({}, true);
    game.Hand.Click("hud/research");
    game.Hand.Step(2);
    CHECK(game.Scene->IsPaused());
    game.Hand.Click("depthMenu/close");
    game.Hand.Step(2);
    CHECK_FALSE(game.Scene->IsPaused());
    LevelData& data = game.TheLevel().Data();
    data.Money = {};
    Mole& mole = data.Moles.Add(game.TheLevel().CurrentTime());
    mole.Position = {0, 50};
    mole.Goal = {0, 200};
    game.Hand.Wait(0.5f);
    CHECK_FALSE(game.Scene->IsPaused());  // the level isn't over: the pipe may find a gem, which pays for more pipe
    mole.Done = true;
    game.Hand.Wait(0.5f);
    CHECK(game.Scene->IsPaused());
    SUBCASE("with the mouse") { game.Hand.Click("concludeButton"); }
    SUBCASE("with Return") { game.Hand.Type(Engine::Key::Return); }
    game.Hand.Wait(1);
    CHECK_FALSE(game.App.FindScene("level"));
    CHECK(game.App.FindScene("report/excerpt"));
}

TEST_CASE("The date's tip shows when the lease ends, also after months were returned") {
    Panels game;
    const auto read = [&] {
        game.Hand.Move(game.Hand.ToPixels({0, -10}));
        game.Hand.Wait(0.5f);
        game.Hand.Move(game.Hand.FindVisibleCentre("hud/calendar"));
        game.Hand.Wait(1);
        CHECK(game.Hand.Find("hud/calendar/tip").IsActive());
        return game.Hand.Find("hud/calendar/tip/label").Require<Engine::Label>().Text;
    };
    CHECK(read() == "Calendar: your lease ends on 31 Dec.");
    game.TheLevel().RevokeLease();
    CHECK(read() == "Calendar: your lease ends on 31 Jan.");
}

TEST_CASE("The date's tip includes time that was bought with a diamond") {
    Panels game([](LevelConfig& rules) {
        rules.LastMonth = 1;
        rules.StartingDiamonds = 1;
    });
    game.Hand.Click("calendar");
    game.Hand.Step(2);
    const auto& lease = game.Hand.Find("leaseValue").Require<Engine::Label>();
    for (int i = 0; i < 3; ++i, game.Hand.Wait(1)) game.Hand.Type(Engine::Key::Return);  // spends no diamond
    CHECK(lease.Text == "This is the last month of your lease.");
    game.Hand.Click("useDiamond");
    CHECK(lease.Text == "The land is yours until 2 Mar.");
}

TEST_CASE("In the last month the date blinks, also after the player returns to the level") {
    for (const int last : {1, 2}) {
        Panels game([last](LevelConfig& rules) { rules.LastMonth = last; });
        bool isRed = false;
        for (int i = 0; i < 60; ++i) {
            game.Hand.Step();
            const auto& date = game.Hand.Find("hud/calendar/date").Require<Engine::Label>();
            isRed = isRed || date.Tint == game.App.Resources.GetColor("red");
        }
        CHECK(isRed == (last == 1));
    }
}

TEST_CASE("A finished lease ends on its last day") {
    Panels game([](LevelConfig& rules) { rules.LastMonth = 1; });
    const auto& date = game.Hand.Find("hud/calendar/date").Require<Engine::Label>();
    for (int i = 0; i < 5000 && !game.TheLevel().Data().Done; ++i) game.Hand.Step();
    REQUIRE(game.TheLevel().Data().Done);
    game.Hand.Step();
    CHECK(date.Text == "31 Jan");
}

TEST_CASE("A campaign's deep run shows the player's record and the reward") {
    Panels game({}, true);
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(campaigns.FindCampaign("underground"), 7, "");
    auto& campaign = *campaigns.CampaignData();
    campaign.LastDeepModeOccasion = campaign.Campaign->DeepmodeOccassions.at(0);
    campaign.Occasion = campaign.Campaign->DeepmodeOccassions.at(1);
    campaign.ActivePlayer().MaxDepthReached = Fix32(45);
    campaign.ActivePlayer().OwnedUpgrades = {"wagon_3"};  // an upgrade for wagons, which deep levels don't use
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.HandOver.Kind = {.Type = GameType::Campaign, .DeepMode = true};
    game.Scene = &scenes.LoadLevel();
    game.Hand.Wait(0.5f);
    const Engine::Node& marks = game.Hand.Find("hud/checkpoints");
    CHECK(marks.GetChild(marks.ChildCount() - 1).Find<Engine::Label>("depth")->Text == "Your record: 45 m");
    CHECK_FALSE(game.Scene->Find("hud/buying/upgradeWagons")->IsActive());
    game.Hand.Click("hud/research");
    game.Hand.Step(2);
    CHECK(game.Hand.Find("rewardText").Require<Engine::Label>().Text == "¥4'500");
}

TEST_CASE("Only the first campaign's calendar sells time for a diamond") {
    for (const auto& [campaign, sells] : {std::pair("gushmere", true), std::pair("vantrel", false)}) {
        CAPTURE(campaign);
        Panels game;
        Settings::ShowTutorials.Set(false);
        CampaignManager& campaigns = *CampaignManager::Instance();
        campaigns.CurrentSaveName = "mine";
        campaigns.StartCampaign(campaigns.FindCampaign(campaign), 7, "");
        campaigns.CampaignData()->ActivePlayer().CurrentEstateID = 0;
        campaigns.CampaignData()->ActivePlayer().Diamonds = 1;
        SceneSwitcher::Instance()->Reset({.Type = GameType::Campaign});
        game.Scene = &SceneSwitcher::Instance()->LoadLevel();
        game.Hand.Wait(0.5f);
        CHECK(game.Data().OwnedDiamonds == 1);
        game.Hand.Click("calendar");
        game.Hand.Step(2);
        CHECK(game.Scene->Find("hud/menus/calendarMenu")->IsActiveInScene());
        CHECK(game.Scene->GetRoot().FindAll("useDiamond").front()->IsActiveInScene() == sells);
    }
}
