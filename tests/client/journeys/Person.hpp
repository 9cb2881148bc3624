#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "client/app/RuntimeInitialization.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/foundation/running/QuitButton.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/menus/hub/GameInfo.hpp"
#include "client/mpcampaign/CampaignLoader.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/screens/profits/ProfitsWindow.hpp"
#include "client/town/cards/InventionScroll.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/net/Http.hpp"
#include "engine/scene/Chance.hpp"
#include "tests/client/journeys/Bargain.hpp"
#include "tests/client/journeys/Digger.hpp"
#include "tests/client/journeys/Eyes.hpp"
#include "tests/client/journeys/Purse.hpp"
#include "tests/client/journeys/ShopWindow.hpp"
#include "tests/client/journeys/Surveyor.hpp"
#include "tests/client/journeys/Tourist.hpp"
#include "tests/client/journeys/Wire.hpp"
#include "tests/client/journeys/Witness.hpp"
#include "tools/gallery/game/level/Pupil.hpp"
#include "tools/gallery/game/level/School.hpp"

// Simulates one session of a person who has goals but also waits, looks away, clicks twice, tries things out, leaves
// and returns.
struct Person : Tourist {
    struct Stuck {};  // thrown if the player can't continue

    explicit Person(Life& life, const std::string& kind)
        : Tourist(Enter(life), std::getenv("LOOK") != nullptr, life.Language),
          life(life),
          kind(kind),
          purse(App, kind == "games" ? "gushmere" : kind),
          witness(life, App) {
        using namespace Gushmere;
        removal.Folder.clear();
        auto made = std::make_unique<Client::Wire>();
        wire = made.get();
        App.Http.SetTransport(life.Server.Address, std::move(made));
        // Initialises the game like the real program, but with reproducible random numbers.
        App.Members.Add<Engine::Chance>([&life] { return uint64_t{life.Random()}; });
        Client::RuntimeInitialization::Run();
        Client::CampaignLoader::Begin();
        server.SetBaseURL(life.Server.Address);
        if (life.Once(3)) wire->Trouble = &life.Line;
        wire->Leaves = [this](const Engine::HttpRequest& request) {
            if (request.Url.find("/leave") != std::string::npos) hasLeftMatch = false;
        };
        Client::SetBool("Settings.ShowTutorials", life.HasLessons);
        Campaigns.CampaignSave.reset();
        Scenes.Reset();
        RunsErrands = life.Once(2);
        purse.Tells = [&life](const std::string& what) { life.Fault(what); };
        ++life.Evenings;
        Note("--- evening " + std::to_string(life.Evenings));
        life.PassNight();
        if (life.Once(2)) Resize();
    }

    // Performs up to `deeds` actions. Returns false if the campaign is over.
    bool PerformActions(int deeds) {
        Scenes.LoadScene(Gushmere::Client::SceneNames::StartupSceneName);
        Hand.Step(3);
        for (int idle = 0; deeds > 0; --deeds) {
            ++life.Deeds;
            const bool isBusy = DecidesToReturn() ? ReturnToOwnLand() : life.Once(8) ? DoRandomAction() : GoOn();
            idle = isBusy ? 0 : idle + 1;
            // Lets the simulated friend act, since the player may be waiting for the friend.
            if (IsOnline() && (!isBusy || wantsToReturn || life.Once(10))) {
                if (life.LetFriendAct())
                    idle = 0;
                else if (IsQuiet())
                    life.LetSeatsExpire();
            }
            if (life.IsKilled) return true;
            Hand.Step(1 + life.Any(4));
            Rest(life.Any(life.Once(6) ? 20 : 4) * 0.1f);
            // While there is nothing to do, the player sometimes switches to another program.
            if (idle > 0 && life.Once(10)) SwitchToOtherProgram(4);
            if (idle > 0) Rest(0.5f);
            Look();
            CheckTown();
            if (idle > MostIdle) ReportStuck();
            if (!App.IsRunning()) return true;
            if (IsIn("town") && Campaigns.CampaignData() && IsOver() && ++stepsAfterEnd > 80) return false;
        }
        PressLast();
        if (life.Once(2)) CloseGame();
        return true;
    }
    // Simulates input in the last frame before the game ends.
    void PressLast() {
        if (IsIn("level") && !life.Once(3)) {
            Note("turned the wheel in the last frame");
            Hand.Turn(AnyPoint(), life.Once(3) ? -1.f : 1.f);
            App.Step(1 / 60.f);
        }
        witness.Look();
    }
    // Saves a picture of the screen on which the player got stuck, if the environment variable LOOK names a folder.
    void KeepPicture() {
        if (const char* folder = std::getenv("LOOK"))
            Hand.Save(std::string(folder) + "/" + std::to_string(life.Seed) + ".png");
    }
    std::string ReadPopups() {
        std::string seen;
        for (const auto* popup : App.GetOverlay().GetRoot().GetAllBelow<Gushmere::Client::GlobalPopup>())
            seen += "    open message: " + popup->bodyText->Text + popup->noHeaderBodyText->Text + "\n";
        return seen;
    }
    [[noreturn]] void ReportStuck() {
        std::string seen;
        for (const auto* button : GetButtons()) seen += "    could press " + button->GetNode().GetPath() + "\n";
        seen += ReadPopups();
        if (const auto* data = Campaigns.CampaignData()) seen += "    year " + std::to_string(data->Occasion) + "\n";
        KeepPicture();
        life.Fault("no button continues the game in the scene " + App.GetScenes().back()->GetName(), seen);
        throw Stuck{};
    }
    void Look() {
        for (const auto& line : Lines) {
            const auto says = [&](std::string_view words) { return line.find(words) != std::string::npos; };
            // Skips warnings about actions that the rules refused, because they are expected.
            if (says("Warn: Trying to") || says("Warn: Buying pipe")) continue;
            // The server's refusals are expected if the game shows their reason to the player.
            if (says("[Refusals] Warn") && !says("online_refused") && !says("online_unusable")) continue;
            // After a restart, the server may still be busy with the player's earlier uploads. The game sends the
            // result again.
            if (says("A result waits for its server: status 429")) continue;
            // Warnings about an unreliable connection are expected.
            if (wire->Trouble && says("Warn") &&
                (says("kept to be sent") || says("server hasn't told") || says("server doesn't know") ||
                 (says("didn't send the data for the next scene") && !says("status "))))
                continue;
            std::string kept;
            for (const char c : line.substr(0, 160)) kept += c >= '0' && c <= '9' ? '#' : c;
            life.Fault("unexpected log line: " + kept, line);
        }
        Lines.clear();
    }
    // Checks that no message asks for a newer version, since the game and its server are always up to date in this
    // test.
    void CheckUpdateMessages() {
        for (const auto* popup : App.GetOverlay().GetRoot().GetAllBelow<Gushmere::Client::GlobalPopup>()) {
            for (const char* key : {"challenge_newer_version_required", "startup_newer_version", "save_newer"}) {
                const std::string words = Gushmere::Client::Localization::GetString(key);
                if (popup->bodyText->Text == words || popup->noHeaderBodyText->Text == words)
                    life.Fault("a message asks for an update, although game and server have the same version", key);
            }
        }
    }
    // Lets time pass in long frames, which are sufficient while the player isn't looking at the screen.
    void Rest(float seconds) {
        constexpr float Frame = 1 / 20.f;
        for (; seconds > 0; seconds -= Frame) App.Step(Frame);
    }
    bool IsOnline() const { return Gushmere::Client::GameKind::Now().IsOnlineCampaign(); }
    // Checks conditions that must hold in every campaign.
    void CheckTown() {
        const bool isInTown = IsIn("town") && Campaigns.CampaignData();
        if (!isInTown) return static_cast<void>(wasInTown = false);
        const int year = Data().Occasion;
        if (!std::exchange(wasInTown, true)) {
            Note("in town, year " + std::to_string(year) + " with $" + std::to_string(Player().Money()) + " and " +
                 std::to_string(Player().LoanUnits) + " loans");
            auto* screen = Street().GetOpenScreen();
            const bool isNew = life.News.contains(Campaigns.CurrentSaveName);
            calmSteps = 0;
            if (!isNew && dynamic_cast<Gushmere::Client::ProfitsWindow*>(screen)) {
                life.Fault("the town shows last year's profits again, which the player has already seen");
            }
        }
        // News counts as read only after the town has been quiet for a while. A player who leaves earlier must get the
        // rest later.
        if (Street().IsCalm() && ++calmSteps > 3) life.News.erase(Campaigns.CurrentSaveName);
        // Identifies a campaign by its first land, because a restarted campaign has the same name.
        const auto which = IsOnline() ? static_cast<uint64_t>(Campaigns.MultiplayerGameID) : Data().Estates.at(0).Seed;
        CheckShops(which);
        if (Campaigns.CurrentSaveName == Gushmere::Client::SavefileHelper::SAVENAME_CAMPAIGN_CHALLENGE) return;
        if (!IsOnline()) {
            const auto broken = life.Words[Campaigns.CurrentSaveName].Look(Data(), Street().GetOpenScreen());
            if (!broken.empty()) life.Fault(broken);
        }
        if (IsOver()) return life.Years.clear();  // forgets all years, because the player may start a new campaign
        const std::string bad = IsOnline() ? "" : bargain.Look(*Gushmere::Client::TownState::Now());
        if (!bad.empty()) life.Fault("the town sells something useless or harmful", bad);
        int& before = life.Years[Campaigns.CurrentSaveName + std::to_string(which)];
        if (year < before) {
            life.Fault("the campaign went back to an earlier year",
                       "from " + std::to_string(before) + " to " + std::to_string(year));
        }
        before = year;
    }
    // Checks that shops without goods announce the right year for their first offers. In a new town, all years are
    // checked.
    void CheckShops(uint64_t town) {
        const int year = Data().Occasion, before = std::exchange(life.ShopsSeen[town], year);
        if (before == year) return;
        const int last = before == 0 ? Data().Campaign->GetMaxOccasions() : year;
        for (int then = year; then <= last; ++then) {
            const std::string wrong = ShopWindow::Look(*Gushmere::Client::TownState::Now(), then);
            if (!wrong.empty()) life.Fault("an empty shop announces its next offer for the wrong year", wrong);
        }
    }
    void Note(std::string what) { life.Note(std::move(what)); }

    // ---- Returning to the player's own land
    // At times, and always after watching a recording, the player only wants to return to their own land. That must
    // take few clicks from anywhere.
    bool DecidesToReturn() {
        // The internal server isn't available in this test, so a player who has selected it can't return to their own
        // land.
        if (server.BaseURL == Gushmere::Client::InternalServerAddress) return wantsToReturn = false;
        const bool watches = IsIn("level") && OpenLevel().IsReplay;
        const bool hasSeenEnough = std::exchange(isWatching, watches) && !watches;
        if (!wantsToReturn && (hasSeenEnough || life.Once(60))) wantsToReturn = true, pressed = 0;
        return wantsToReturn;
    }
    bool ReturnToOwnLand() {
        constexpr int MostPresses = 60;
        const bool isAtWork = IsIn("level") && !OpenLevel().IsReplay;
        if (isAtWork || (IsIn("town") && Campaigns.CampaignData() && IsOver())) {
            Note("was back on their own land after " + std::to_string(pressed) + " clicks");
            life.MostPressed = std::max(life.MostPressed, pressed);
            wantsToReturn = false;
            return GoOn();
        }
        if (const std::string seen = ReadPopups(); !seen.empty()) lastRead = seen;
        const bool presses = GoStraightBack();
        if (presses)
            // Gives the player time to read new messages.
            Rest(static_cast<float>(1 + life.Any(4)));
        if (presses && ++pressed > MostPresses) {
            KeepPicture();
            life.Fault("the player couldn't return to their own land", lastRead + "    last click: " + lastTouched);
            wantsToReturn = false;
        }
        return presses;
    }
    bool GoStraightBack() {
        if (IsIn("level")) return PressAny({"exitReplay", "okButton", "leaveButton", "pause"});
        if (IsIn("main_menu")) return GoToTown();
        if (IsIn("startup")) return Rest(0.5f), PressAny({"startButton", "okButton"});
        if (PressAny({"resume", "toGameButton"})) return true;
        if (IsIn("town") && (StopReading() || RefuseToGiveUp() || LeaveShop())) return true;
        const bool runsErrands = std::exchange(RunsErrands, false);
        const bool presses = Tourist::Act();
        RunsErrands = runsErrands;
        if (presses) return true;
        const auto left = GetButtons();  // if only one button is available, a lesson may be asking for it
        return left.size() == 1 && (Touch(*left.front()), true);
    }
    // Closes an open note or scroll, which may cover the wagon or a house. Nobody speaks before it is closed.
    bool StopReading() {
        if (Street().challengeNote->IsActive() && PressAny({"inDrillfestIndicatorButton"})) return true;
        for (const auto* scroll : App.FindScene("town")->GetRoot().GetAllBelow<Gushmere::Client::InventionScroll>()) {
            if (scroll->IsOpen() && IsOnTop(*scroll->handle)) return Touch(*scroll->handle), true;
        }
        return false;
    }
    // In town, only the question whether a player with many debts gives up can be answered with "no".
    bool RefuseToGiveUp() {
        const auto& no = *Street().guyManager->guyPanel->CancelButton;
        return no.GetNode().IsActiveInScene() && IsOnTop(no) && (Touch(no), true);
    }
    // The saloon's games are always marked as new, so the player would play them for ever.
    bool LeaveShop() {
        using enum Gushmere::Client::BuildingType;
        const auto open = Street().activePanel;
        return open != NONE && open != TOWNHALL && open != BANK && open != BALLOON && PressAny({"exitButton"});
    }
    const Gushmere::Level& OpenLevel() { return *Gushmere::Client::LevelScript::Of(*App.FindScene("level")).level; }

    // ---- Actions that continue the campaign
    bool GoOn() {
        if (IsIn("level")) return PlayYear();
        if (IsIn("main_menu")) return GoToTown();
        if (IsIn("startup")) return Rest(0.5f), PressAny({"startButton", "okButton"}) || life.Once(8);
        if (life.Once(3) && PressAny({"replayButton"})) return true;
        if (PressAny({"resume", "toGameButton"})) return true;  // closes the menu if it is open
        if (stepsAfterEnd > 0 && IsIn("town") && life.Once(2)) return VisitRandomBuilding();
        return Tourist::Act();
    }
    // Visits any building after the end of the campaign, since somebody in each building still has something to say.
    bool VisitRandomBuilding() {
        if (Street().activePanel != Gushmere::Client::BuildingType::NONE) return PressAny({"exitButton"});
        const auto type = static_cast<Gushmere::Client::BuildingType>(
            1 + life.Any(static_cast<int>(Gushmere::Campaign::TownBuildings.size())));
        auto* building = Street().FindBuilding(type);
        return building && building->IsConstructed() && Street().IsCalm() && (Touch(*building), true);
    }
    bool IsIn(const char* name) {
        const auto* scene = App.FindScene(name);
        return scene && scene->IsActive() && !scene->IsClosing();
    }
    bool GoToTown() {
        for (const auto* one : GetTouchables()) {  // enters the player's name
            if (one->GetNode().GetId() != "inputField") continue;
            const auto* field = one->GetNode().Get<Engine::TextField>();
            if (field && field->Text.starts_with("http")) break;  // asks for the server's address, which is right
            Hand.Click(one->GetNode().GetPixelPosition());
            Hand.Type("Ada" + std::to_string(life.Any(1000)));
            return PressAny({"okButton"});
        }
        if (PressAny({"okButton", "yesButton"})) return true;
        const bool hasEnough = std::exchange(life.WasInLesson, false) && life.Once(2);
        if (hasEnough) ToggleLessons();
        if (!wantsToReturn && life.Once(10)) ChangeSettings();
        if (!wantsToReturn && life.Any(3) < (kind == "games" ? 2 : 1) && OpenOtherPage()) return true;
        if (kind == "online") return GoOnline();
        if (PressAny({"continueCampaign"})) return true;
        if (life.Once(3)) Choose("expertMode");
        if (PressAny({"selectButton", life.Once(3) ? "expertDifficulty" : "normalDifficulty"})) return true;
        if (!life.Once(4) && ChooseCampaign()) return true;
        if (Choose("choose", "campaignMenu") || Choose("choose", "characterSelect")) return true;
        if (PressAny({"firstCampaign"})) return true;
        return PressAny({"closeProfile", "back", "exitButton", "closeButton", "close", "cancelButton", "noButton"});
    }

    bool GoOnline() {
        const auto infos = App.FindScene("main_menu")->GetRoot().GetAllBelow<Gushmere::Client::GameInfo>();
        if (std::ranges::any_of(infos, [](const auto* one) { return one->GetNode().IsActiveInScene(); }))
            return Hand.Type(Engine::Key::Escape), true;
        for (auto* button : GetButtons()) {  // looks for the button that continues the player's own game
            const auto path = button->GetNode().GetPath();
            if (path.find("notes") != std::string::npos && path.ends_with("/action")) return Touch(*button), true;
        }
        if (life.Once(wantsToReturn ? 2 : 6) && PressAny({"playCampaign"})) return true;
        return PressAny({"lobbyTab", "rightButton", "online", "confirmButton", "closeProfile", "exitButton", "back",
                         "closeButton", "close"});
    }
    // Presses a random one of the elements with this id, such as the tabs of a menu. They needn't be buttons.
    bool Choose(std::string_view id, std::string_view menu = "") {
        std::vector<Engine::Touchable*> found = GetTouchables();
        std::erase_if(found, [&](const auto* one) {
            return one->GetNode().GetId() != id || one->GetNode().GetPath().find(menu) == std::string::npos;
        });
        if (found.empty()) return false;
        Touch(*found[static_cast<size_t>(life.Any(static_cast<int>(found.size())))]);
        return true;
    }
    // Chooses the campaign that this player prefers.
    bool ChooseCampaign() {
        const auto& kinds = Gushmere::Client::CampaignKinds;
        const auto his = std::ranges::find(kinds, kind, &Gushmere::Client::CampaignKind::SaveName);
        return Choose("choose", "campaignMenu/kinds/view/content/" + std::to_string(his - std::begin(kinds)));
    }
    // Selects an option, looks at the others, and checks that the first one hasn't changed when the player returns to
    // it.
    bool Compare() {
        std::vector<std::string> choices;
        const auto find = [this](const std::string& path) -> const Engine::Node* {
            for (const auto* one : GetButtons()) {
                if (one->GetNode().GetPath() == path) return &one->GetNode();
            }
            return nullptr;
        };
        for (const auto* one : GetButtons()) {
            if (one->GetNode().GetId() == "choose") choices.push_back(one->GetNode().GetPath());
        }
        if (choices.size() < 2) return false;
        const auto& first = choices[static_cast<size_t>(life.Any(static_cast<int>(choices.size())))];
        const auto look = [&](const std::string& path) {
            if (const auto* one = find(path)) Press(*App.Pointers.FindVisibleCentre(*one), path);
            Rest(0.5f);
            const auto* page = find(path);  // null if the click has opened another page
            while (page && page->GetParent() && page->GetParent()->GetId() != "menusRoot") page = page->GetParent();
            return page ? ReadAll(*page) : "";
        };
        const std::string before = look(first);
        for (int i = life.Any(4); i >= 0 && !before.empty(); --i) {
            if (look(choices[static_cast<size_t>(life.Any(static_cast<int>(choices.size())))]).empty()) return true;
        }
        const std::string after = before.empty() ? "" : look(first);
        if (!after.empty() && after != before) {
            life.Fault("an option has changed while the player looked at others",
                       "before: " + before + "\nafter: " + after);
        }
        return true;
    }
    static std::string ReadAll(const Engine::Node& page) {
        std::string all;
        for (const auto* one : page.GetAllBelow<Engine::Label>()) {
            if (one->GetNode().IsActiveInScene()) all += one->Text + "|";
        }
        for (const auto* one : page.GetAllBelow<Engine::TextField>()) {
            if (one->GetNode().IsActiveInScene()) all += one->Text + "|";
        }
        return all;
    }
    // Opens another page of the menu, such as the leaderboard.
    bool OpenOtherPage() {
        if (!PressAny({std::array{"playButton", "leaderboardButton", "singleGame", "drillfest",
                                  "online"}[static_cast<size_t>(life.Any(5))]})) {
            return false;
        }
        for (int i = life.Any(4); i >= 0; --i) {
            Rest(1);
            if (PressAny({"okButton"})) continue;
            if (life.Once(2) && Choose("button", "continueChallenges")) break;
            if (life.Once(2)) Scroll();
            if (life.Once(2)) Compare();
            if (life.Once(3)) Choose(life.Once(2) ? "choose" : "continue");
            if (life.Once(2) && PressAny({"startGameButton", "watchReplayButton", "replayButton", "playLevel"})) break;
            PressAnything();
        }
        return true;
    }

    bool PlayYear() {
        using namespace Gushmere;
        Engine::Scene& scene = *App.FindScene("level");
        const auto level = Client::LevelScript::Of(scene).level;
        if (level->Data().Done) return false;
        if (Client::MenuListener::Of(scene).AnyMenuOpen()) {
            if (PressAny({"exitReplay"})) return true;
            if (life.Once(3) && PressAny({"concludeButton"})) return true;
            if (!life.Once(3) && PressAny({"buttonLoanMoney", "buttonIncreaseLoan"})) return true;
            if (PressAny({"okButton", "resume", "close", "closeButton", "concludeButton"})) return true;
            return Hand.Type(Engine::Key::Escape), true;
        }
        if (level->IsReplay) return PressAny({"okButton", "leaveButton"}) || (life.Once(4) && PressAny({"pause"}));
        if (IsInLesson(App)) {
            life.WasInLesson = true;
            if (inClass != level) inClass = level, lessonBegan = scene.Clock.RealTime;
            if (scene.Clock.RealTime - lessonBegan > 900) ReportStuck();
            if (life.Once(12)) return Turn();
            // Simulated players sometimes press buttons that no lesson has explained yet.
            if (life.Once(8) && PressAny({"money"})) return true;
            if (life.Once(25) && Leave()) return true;  // some simulated players leave the lesson early
            Learn();
            return true;
        }
        if (life.Once(4) && PressAny({"LeaveGameButton"})) return true;
        if (PressAny({"okButton", "continueButton", "startButton"})) return true;
        if (scene.IsPaused()) return false;
        const bool hasNews = std::exchange(isSurprised, false);
        if (life.Once(hasNews ? 2 : 5)) return UseCalendar(level);
        if (life.Once(4)) return LookAround();
        if (life.Once(hasNews ? 4 : 20)) return EndYear();
        if (life.Once(30) && PressAny({"money"})) return true;
        if (life.Once(level->IsDeepMode() ? 20 : 300)) return Sleep(*level);
        if (life.Once(6) && PressAny({"valve"})) return true;
        // A short pause before the next action, sometimes a longer one.
        Rest(life.Once(8) ? 3 : 0.05f);
        if (level->Data().Done) return true;
        if (life.Once(level->IsDeepMode() ? 2 : 5) && digger.Dig(*level)) return true;
        if (std::exchange(managed, level) != level)
            style = &PlayStyles()[static_cast<size_t>(1 + life.Any(static_cast<int>(PlayStyles().size()) - 1))];
        ScriptedPlayer player(*level, *style);
        Pass(*level, life.Any(isCurious || level->IsDeepMode() ? 300 : 4000), [&] { player.Play(); });
        Note("played to tick " + std::to_string(level->Data().CurrentTick));
        return true;
    }
    // Simulates this number of ticks, but stops early if the game shows a message.
    void Pass(Gushmere::Level& level, int ticks, const std::function<void()>& act, bool isAwake = true) {
        const auto tells = [&](auto&, const auto&) { isSurprised = isAwake && !life.Once(3); };
        const Base::Subscription news[] = {
            level.LastMonthStarted.Subscribe(tells), level.FogRemoverStarted.Subscribe(tells),
            level.DiamondAcquired.Subscribe(tells), level.ArtifactAcquired.Subscribe(tells)};
        for (int i = 0; i < ticks && !level.Data().Done && !isSurprised; ++i) {
            act();
            level.DoTick();
            constexpr int Farewell = 300;  // the ticks that the end of a level may take, while the fog disappears
            if (ended.get() == &level && level.Data().CurrentTick > endedAt + Farewell) {
                life.Fault("a level continues although the player has ended it");
            }
        }
    }
    void Learn() {
        const std::string before = pupil.LastRead;
        const bool learns = pupil.Act();
        if (!learns) Rest(0.25f);
        // The maximum number of attempts to follow the same instruction. After that, the test reports an error and
        // gives up.
        constexpr int MostTries = 40;
        tries = before == pupil.LastRead ? tries + learns : 0;
        if (tries > MostTries)
            life.Fault("a lesson waits for something that the player can't do", pupil.LastRead), ReportStuck();
    }
    // Lets the game run until the next morning, as if the player had fallen asleep.
    bool Sleep(Gushmere::Level& level) {
        Note("fell asleep");
        constexpr double Night = 10 * 3600;
        constexpr auto DoNothing = [] {};
        Pass(level, static_cast<int>(Night / level.Config().TickDelay.Double()), DoNothing, false);
        return level.Data().Done || Leave() || CloseGame();
    }
    // Moves the view at random. A gesture may begin before the previous one has ended.
    bool LookAround() {
        Note("looked around");
        for (int i = 1 + life.Any(6); i > 0; --i) {
            const Engine::PixelPoint at = AnyPoint(), to = AnyPoint();
            switch (life.Any(4)) {
                case 0:
                    Hand.Click(at);
                    Hand.Click(at);
                    break;
                case 1:
                    Pinch(at, to);
                    break;
                default:
                    Hand.Drag(at, to, 2 + life.Any(10));
            }
            Hand.Step(life.Any(life.Once(2) ? 8 : 80));
        }
        return true;
    }
    // Simulates a pinch in which one finger rests and the other one moves.
    void Pinch(Engine::PixelPoint rests, Engine::PixelPoint moves) {
        Hand.Press(rests, 1);
        Hand.Press(moves, 2);
        const float part = static_cast<float>(life.Any(15) - 7) / 70;
        const Engine::PixelPoint step{(rests.X - moves.X) * part, (rests.Y - moves.Y) * part};
        for (int i = life.Any(12); i > 0; --i) Hand.Move(moves = moves + step, 2);
        Hand.Release(rests, 1);
        Hand.Release(moves, 2);
    }
    // Uses the calendar to give the land back, to buy extra time with a diamond, or to end the year.
    bool UseCalendar(const std::shared_ptr<Gushmere::Level>& level) {
        if (level->IsDeepMode()) return PressAny({"research"});
        if (!PressAny({"calendar"})) return false;
        if (!IsIn("level")) return true;  // the year has ended in the meantime
        const auto isSeen = [this](const char* id) {
            return std::ranges::any_of(GetButtons(), [&](const auto* one) { return one->GetNode().GetId() == id; });
        };
        using Gushmere::Client::LessonLock;
        const bool isTaught = Gushmere::Client::LessonLocks::Of(*App.FindScene("level")).Any(&LessonLock::Lease);
        const bool isEnding = level->Data().FogRemover.Started;
        if (isSeen("useDiamond") && !isTaught && !isEnding && !isSeen("withdrawLease") && !isSeen("endNow")) {
            life.Fault("the calendar has no button that ends the level");
        }
        const char* what = life.Once(2) ? "useDiamond" : life.Once(3) ? "withdrawLease" : "endNow";
        if (PressAny({what}) && PressAny({"okButton"}) && what == std::string_view("endNow")) End(level);
        // A diamond buys more days, so a level that had ended may continue.
        if (what == std::string_view("useDiamond")) ended.reset();
        isCurious = !life.Once(4);  // whether the player watches what happens next
        PressAny({"close"});
        return true;
    }
    bool EndYear() {
        const auto level = Gushmere::Client::LevelScript::Of(*App.FindScene("level")).level;
        if (!PressAny({"pause"}) || !PressAny({"endLevel"}) || !PressAny({"okButton"})) return false;
        return End(level), true;
    }
    void End(const std::shared_ptr<Gushmere::Level>& level) {
        ended = level;
        endedAt = level->Data().CurrentTick;
    }

    // ---- Actions that don't continue the campaign
    bool DoRandomAction() {
        if (life.Once(12)) return Die();
        if (life.Once(20)) return CloseGame();
        switch (life.Any(10)) {
            case 0:
                return SwitchToOtherProgram(life.Once(4) ? 90 : 8);
            case 1:
                return Resize();
            case 2:
                return Turn();
            case 3:
                Note("waited long");
                Rest(static_cast<float>(life.Any(life.Once(6) ? 90 : 8)));
                return true;
            case 4:
                return ChangeSettings();
            case 5:
                return Leave();
            default:
                for (int i = life.Any(6); i >= 0; --i) PressAnything();
                return true;
        }
    }
    // Closes the game's window, and confirms any question that the game asks first.
    bool CloseGame() {
        Note("closed the game");
        Gushmere::Client::QuitButton::Instance()->Go();
        for (int i = 0; i < 20 && App.IsRunning(); ++i) {
            Hand.Step(3);
            if (!PressAny({"okButton", "yesButton", "closeGame"})) break;
        }
        return true;
    }
    // Simulates a crash, so that only saved data remains.
    bool Die() {
        PressLast();
        if (life.Once(2)) App.FocusLost.Raise(App, 0);  // mobile systems send this event before they end an app
        Note("the game was killed");
        const auto kept = life.Folder.string() + "-kept";
        for (std::error_code error(1, std::generic_category()); error;) {  // retries while a save is being written
            std::filesystem::remove_all(kept);
            std::filesystem::copy(life.Folder, kept, std::filesystem::copy_options::recursive, error);
        }
        return life.IsKilled = true;
    }
    bool SwitchToOtherProgram(int most) {
        Note("looked away");
        const auto tell = [this] {
            Base::BinaryWriter bytes;
            if (Campaigns.CampaignData()) Write(bytes, Data());
            return bytes.Take();
        };
        App.FocusLost.Raise(App, 0);
        Hand.Step();
        const auto before = tell();
        // Nothing may be decided while the player is away, except in a land auction: there, rivals may bid until it's
        // the player's turn.
        const bool wasInTown = IsIn("town") && !dynamic_cast<Gushmere::Client::LandAuction*>(Street().GetOpenScreen());
        Rest(static_cast<float>(1 + life.Any(most)));
        if (wasInTown && !IsOnline() && IsIn("town") && tell() != before)
            life.Fault("the campaign changed while another program was in front");
        App.FocusGained.Raise(App, 0);
        return true;
    }
    bool Resize() {
        constexpr int Sizes[][2] = {{960, 540}, {1280, 540}, {800, 600}, {1600, 900}, {1920, 540}};
        const auto& size = Sizes[life.Any(5)];
        App.Screen.Width = size[0];
        App.Screen.Height = size[1];
        App.Screen.SafeArea = {{0, 0}, {static_cast<float>(size[0]), static_cast<float>(size[1])}};
        Note("resized");
        return true;
    }
    bool Turn() {
        const Engine::PixelPoint at = AnyPoint();
        Note("turned the wheel");
        for (int i = 1 + life.Any(6); i > 0; --i) {
            Hand.Turn(at, life.Once(2) ? 1.f : -1.f);
            Hand.Step(1 + life.Any(8));
        }
        return true;
    }
    // Scrolls to the end of a list, or back to its beginning.
    void Scroll() {
        const float way = life.Once(3) ? 1.f : -1.f;
        const Engine::PixelPoint middle{static_cast<float>(App.Screen.Width) / 2,
                                        static_cast<float>(App.Screen.Height) / 2};
        for (int i = 3 + life.Any(20); i > 0; --i) {
            Hand.Turn(middle, way);
            Hand.Step();
        }
        Rest(0.5f);
    }
    bool ChangeSettings() {  // changes some settings, if the settings menu is available
        if (!IsIn("main_menu")) return false;
        if (life.Once(2))
            return PressAny({"language"}) && (life.Language = Gushmere::Client::Localization::LanguageName, true);
        if (life.HasLessons && !life.Once(4)) return false;  // most people never change their settings
        return ToggleLessons();
    }
    bool ToggleLessons() {
        life.HasLessons = !life.HasLessons;
        Note(life.HasLessons ? "wanted lessons" : "wanted no lessons");
        return Gushmere::Client::SetBool("Settings.ShowTutorials", life.HasLessons);
    }
    bool Leave() {
        if (IsIn("town")) return Street().IsCalm() && PressAny({"leave"}) && PressAny({"saveAndQuit"});
        if (IsIn("level")) {
            if (life.Once(2)) Turn();
            return PressAny({"pause"}) && PressAny({"saveAndQuit"}) && (PressAny({"okButton"}), true);
        }
        return false;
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
    Engine::PixelPoint AnyPoint() {
        return {static_cast<float>(life.Any(App.Screen.Width)), static_cast<float>(life.Any(App.Screen.Height))};
    }
    void PressAnything() {
        const int what = life.Any(100);
        if (what < 5) return Note("Escape"), Hand.Type(Engine::Key::Escape);
        if (what < 8) return Note("Space"), Hand.Type(Engine::Key::Space);
        auto things = GetTouchables();
        // Half of the time, considers only buttons that this player has never pressed.
        if (life.Once(2))
            std::erase_if(things, [this](const auto* one) { return life.Knows(one->GetNode().GetPath()); });
        if (what < 80 && !things.empty()) {
            const auto& one = things[static_cast<size_t>(life.Any(static_cast<int>(things.size())))]->GetNode();
            const auto& id = one.GetId();
            if (id == "server" || id == "account") return;
            if (id == "skip" && !life.Once(20)) return;  // rarely skips the lessons, because most players want them
            Press(*App.Pointers.FindVisibleCentre(one), one.GetPath());
            return;
        }
        const auto from = AnyPoint();
        if (what < 95) return Press(from, std::to_string(int(from.X)) + "," + std::to_string(int(from.Y)));
        Note("dragged");
        Hand.Drag(from, AnyPoint(), 1 + life.Any(20));
    }
    void Touch(const Engine::Component& thing) override {
        const auto& hits = App.Renderer.HitTest(*App.Pointers.FindVisibleCentre(thing.GetNode()));
        lastTouched = thing.GetNode().GetPath() + ", under " + (hits.empty() ? "nothing" : hits.front().At->GetPath());
        Press(*App.Pointers.FindVisibleCentre(thing.GetNode()), thing.GetNode().GetPath());
        Rest(0.3f);
    }
    // Clicks at this point, sometimes twice, because some people double-click out of habit.
    void Press(Engine::PixelPoint at, const std::string& what) {
        const bool isDouble = life.Once(life.DoubleTaps);
        const std::string id = what.substr(what.rfind('/') + 1);
        life.Learn(what);
        if (hasLeftMatch && IsIn("main_menu")) {
            life.Fault("the player left a match at its start, but the server wasn't told");
            hasLeftMatch = false;
        }
        // The game asks whether to leave. With any answer except "okButton", the player stays.
        hasLeftMatch = id == "LeaveGameButton" || (hasLeftMatch && id == "okButton");
        CheckUpdateMessages();
        life.WantsToWatch = id == "watch" || id == "watchReplayButton" || id == "replayButton";
        Note((isDouble ? "twice " : "") + what);
        const int money = CountMoney();
        const bool isQuiet = IsQuiet();  // otherwise, the money for an earlier purchase may still be taken
        Hand.Click(at);
        if (!isDouble) return;
        const int once = CountMoney();
        Hand.Step(life.Any(10));
        Hand.Press(at);  // the second click of a double click
        Hand.Release(at);
        Hand.Step(2);
        if (isQuiet && IsIn("town") && once < money && CountMoney() < once)
            life.Fault("a double click paid twice", what);
    }
    // Returns whether the server isn't asked for anything. Requests reach the wire a frame after they are made.
    bool IsQuiet() const { return wire->IsQuiet() && server.RequestCount == 0; }
    int CountMoney() { return IsIn("town") && Campaigns.CampaignData() ? Player().Money() : 0; }

    static std::string Enter(Life& life) {
        KeptFolder = life.Folder;
        const std::filesystem::path kept = life.Folder.string() + "-kept";
        if (std::exchange(life.IsKilled, false)) {
            for (auto& [name, word] : life.Words) word.ForgetKnockout();
            std::filesystem::remove_all(life.Folder);
            std::filesystem::rename(kept, life.Folder);
        }
        return "gushmere";
    }

    Life& life;
    const std::string kind;
    ::Purse purse;
    Witness witness;
    Bargain bargain;
    Eyes eyes{life, App};
    Surveyor surveyor{life, App};
    Pupil pupil{App, Hand};
    Gushmere::Client::MultiplayerManager& server = *Gushmere::Client::MultiplayerManager::Instance();
    Gushmere::Client::Wire* wire = nullptr;
    bool wasInTown = false, hasLeftMatch = false, isCurious = false, isSurprised = false;
    bool wantsToReturn = false, isWatching = false;
    std::string lastTouched, lastRead;
    int stepsAfterEnd = 0, calmSteps = 0, tries = 0, pressed = 0;
    Digger digger{life};
    const Gushmere::PlayStyle* style = nullptr;  // the play style for the current land
    std::shared_ptr<Gushmere::Level> inClass, ended, managed;
    int endedAt = 0;
    double lessonBegan = 0;
};
