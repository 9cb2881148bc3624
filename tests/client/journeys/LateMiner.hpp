/*
 * Plays levels as a slow, distracted person would. Live alternates between town and level, and in
 * a level it calls Work once per turn. Work clears menus and popups, asks Decide for at most one
 * Deed, passes it to Do and then often pauses. Buying takes several turns: Take picks up a tool
 * and sets how many objects are wanted, and later turns place them through Put. Watch feeds the
 * counters of purchases and pipes from the events of the current level, and a deed's Happened
 * callback compares them with the value captured when the deed was made.
 */
#pragma once
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/hud/BuyButton.hpp"
#include "client/hud/UICompanyScript.hpp"
#include "client/hud/upgrades/OfferButton.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/pipes/PipePlan.hpp"
#include "client/level/views/ElbowScript.hpp"
#include "tests/client/journeys/Latecomer.hpp"

// Simulates a player with delayed reactions in levels. The player follows the lessons or continues to work without
// reading them, and clicks in bursts with pauses in between.
struct LateMiner : Latecomer {
    LateMiner(unsigned seed, const std::string& campaign, const FramePace& pace = {})
        : Latecomer(seed, campaign, pace) {
        // Any(3) gives 0, 1 or 2, so about one player in three mostly works on during speeches,
        // and the others mostly stop to read.
        WorksOn = Any(3) == 0 ? 0.8 : 0.3;
    }

    // Plays for the given number of years, or until the player gives up because of debts. Returns false if the player
    // is stuck.
    bool Live(int years) {
        // An idle turn in town waits 0.3 seconds, so 400 of them are about two minutes of game
        // time.
        constexpr int MostIdle = 400;
        // Limits in seconds: for all years together, and for a single task.
        constexpr double Longest = 9000, LongestTask = 240;
        // Fixed once at the start: a player who begins in year 3 with two years to play stops as
        // soon as year 5 is reached.
        const int end = Data().Occasion + years;
        // The campaign is closed if the player returns to the menu.
        for (int idle = 0; Campaigns.CampaignSave && Data().Occasion < end && !IsOver();) {
            // Checked only between turns, so a single long action can exceed a limit before it is
            // noticed.
            if (idle > MostIdle || Played > Longest || AskedFor > LongestTask) return false;
            // Looked up again on each turn, because the scene changes between town and level. The
            // helpers below dereference this pointer without checking it.
            level = FindLevel();
            if (level) {
                // Turns in a level don't count as idle, so there only the two time limits can
                // reveal a stuck player.
                idle = 0;
                Work();
                continue;
            }
            ReadInTown();
            const bool acts = Act();
            idle = acts ? 0 : idle + 1;
            if (!acts) Hand.Wait(0.3f);
        }
        // Also reached when the campaign was closed or is over, so true doesn't prove that all
        // years were played.
        return true;
    }

private:
    using Button = Engine::Button;
    using BuyButton = Gushmere::Client::BuyButton;
    using Fix32 = Gushmere::Fix32;
    using GamePosition = Gushmere::GamePosition;
    using PixelPoint = Engine::PixelPoint;

    Gushmere::Level& Land() { return *Gushmere::Client::LevelScript::Of(*level).level; }
    bool IsToolInHand() { return Gushmere::Client::PlacementMode::Of(*level).IsActive(); }
    // The result depends on the current camera, so it is outdated once the camera moves or zooms.
    PixelPoint ToPixels(GamePosition at) {
        return level->GetMainCamera()->ToPixels(Gushmere::Client::GushmereHelper::Of(*level).ToWorldPosition(at));
    }
    // The list must not be empty, since the random index is taken from its size.
    template <class T>
    T& Choose(const std::vector<T*>& from) {
        return *from[static_cast<size_t>(Any(static_cast<int>(from.size())))];
    }

    void Work() {
        using namespace Gushmere::Client;
        // An expired or different level leads to new subscriptions. For the same level nothing
        // happens, so purchases aren't counted twice.
        if (land.lock() != LevelScript::Of(*level).level) Watch(LevelScript::Of(*level).level);
        if (Land().Data().Done) return Hand.Wait(0.5f);
        // Deep mode needs a plan, so the scripted player plays it.
        if (Land().IsDeepMode()) return static_cast<void>(PlayLand(*level));
        // An open menu or popup is handled before anything else, as it can cover the targets of
        // other actions.
        if (MenuListener::Of(*level).AnyMenuOpen() || HasPopup()) {
            Hand.Wait(0.7f);
            // The ids are tried in this order, so a visible okButton wins over a cancelButton.
            // Escape is the fallback if none can be pressed.
            if (!PressAny(
                    {"okButton", "resume", "close", "closeButton", "cancelButton", "startButton", "concludeButton"}))
                Hand.Type(Engine::Key::Escape);
            return;
        }
        if (!Campaigns.IsInitialTutorial() && Land().Data().Money < 250) Land().CheatMoney(Fix32(900));
        // Pixel positions computed during a zoom would be wrong by the time of the click.
        if (CameraController::Of(*level).isZooming) return Hand.Wait(0.1f);
        const std::optional<Deed> deed = Decide();
        if (!deed) return Hand.Wait(0.15f);
        Do(*deed);
        // The action may have ended the level, and the next line still needs its scene.
        if (!FindLevel()) return;
        // A burst lasts while objects remain to be placed, presses are queued or an offer is open.
        // Then a pause follows with a probability of 15%, otherwise 60%.
        const bool isInBurst = (wanted > 0 && FindInHand()) || presses > 0 || UpgradeButtonUI::Of(*level).IsShown();
        if (Mostly(isInBurst ? 0.15 : 0.6)) Think(Between(0.5, 6));
    }
    // Waits for the given time, or until a message appears.
    void Think(float seconds) {
        // Waits in steps of 0.2 seconds, so 0.5 seconds become three steps. The level is checked
        // first, because FindWords is only asked while there is one.
        for (; seconds > 0 && FindLevel() && !FindWords(); seconds -= 0.2f) Hand.Wait(0.2f);
    }
    bool HasPopup() {
        const auto popups = App.GetOverlay().GetRoot().GetAllBelow<Gushmere::Client::GlobalPopup>();
        return std::ranges::any_of(popups, [](const auto* one) { return one->GetNode().IsActiveInScene(); });
    }
    void Watch(const std::shared_ptr<Gushmere::Level>& next) {
        // Held weakly, so that this player doesn't keep a finished level alive.
        land = next;
        presses = 0;
        // Ends the subscriptions to the previous level before adding those of the next one.
        events.End();
        // These purchases share one counter, as a deed only needs to know that something was
        // bought. Pipes have their own, so that a pipe doesn't pass for a placed object.
        const auto buys = [this](auto&, const auto&) { ++bought; };
        events += next->RigBought.Subscribe(buys);
        events += next->WagonBought.Subscribe(buys);
        events += next->SiloBought.Subscribe(buys);
        events += next->DowserBought.Subscribe(buys);
        events += next->ScannerBought.Subscribe(buys);
        events += next->MoleBought.Subscribe(buys);
        events += next->DynamiteCreated.Subscribe(buys);
        events += next->PipeBought.Subscribe([this](auto&, const auto&) { ++pipes; });
    }

    // --- Choosing the next action
    std::optional<Deed> Decide() {
        // The order sets the priority: message, lesson, open offer, tool in hand, and only then a
        // new idea.
        auto& offers = Gushmere::Client::UpgradeButtonUI::Of(*level);
        if (const auto* panel = FindWords()) {
            // A new message is recognised by its text, so the choice between reading and working
            // on is made once per text and not on every turn.
            if (panel->Dialog->Text != Read) {
                Read = panel->Dialog->Text;
                goesOn = Mostly(WorksOn);
                // Reading time grows with length. With 90 characters and a Part of 0.5, it is 0.4
                // + 5 * 0.7 = 3.9 seconds.
                readUntil = Played + 0.4 + static_cast<double>(Read.size()) / 18 * (0.4 + 0.6 * Part());
                if (Mostly(0.5)) return {};  // the player has noticed the message, but not read it yet
            }
            // A visible finger makes even a player who works on follow the lesson. Without one,
            // that player continues below and presses OK only six seconds after the reading time.
            if (!goesOn || Gushmere::Client::LessonPointer::Of(*level).IsFingerShown()) {
                if (Played < readUntil) return {};
                if (Mostly(0.9))
                    if (auto deed = Follow()) return deed;
                if (Reaches(*panel->OkButton)) return Press(*panel->OkButton, "OK");
            } else if (Played > readUntil + 6 && Reaches(*panel->OkButton)) {
                return Press(*panel->OkButton, "OK");
            }
        } else if (Mostly(0.7)) {
            if (auto deed = Follow()) return deed;
        }
        if (offers.IsShown() && Mostly(0.85) && Reaches(*offers.floating)) return Press(*offers.floating, "buy offer");
        if (auto* tool = FindInHand()) {
            // The count drops when the placement is planned, not when it succeeds, so a failed
            // click uses up one object too.
            if (wanted > 0)
                if (auto deed = Put(*tool)) return --wanted, deed;
            // Reached when nothing is left to place or no place was found.
            if (Mostly(0.5) && Reaches(tool->GetNode())) return Press(*tool, "put away");
        }
        // During the first guided land, the player mostly follows the instructions.
        if (Campaigns.IsInitialTutorial() && Mostly(0.93)) return {};
        // Begin often draws something that isn't possible now, so it gets up to twelve draws per
        // turn.
        for (int tries = 0; tries < 12; ++tries)
            if (auto deed = Begin()) return deed;
        return {};
    }
    std::optional<Deed> Begin() {
        const Gushmere::LevelData& data = Land().Data();
        // Queued presses are used up even if the button can't be reached, so they can't block
        // other ideas for long.
        if (presses > 0) return --presses, SendWagon(more);
        const int what = Any(100);
        // Without a rig there are only two choices: dowsers, up to four, or a rig once a dowser
        // exists. A new level therefore starts with a dowser.
        if (data.Rigs.Count() == 0 && what < 50) return data.Dowsers.Count() < 4 ? Take("buyDowser", 2) : std::nullopt;
        if (data.Rigs.Count() == 0) return data.Dowsers.Count() > 0 ? Take("buyRig", 1) : std::nullopt;
        // The thresholds are cumulative: 0 to 25 lays a pipe, 26 to 35 buys a rig, and so on. A
        // new action must shift the later limits.
        if (what < 26) return LayPipe();
        if (what < 36) return data.Rigs.Count() < 5 ? Take("buyRig", 2) : std::nullopt;
        if (what < 46) return data.Wagons.Count() < 14 ? Take("buyWagon", 3) : std::nullopt;
        if (what < 54) return Take("buyDowser", 2);
        if (what < 58) return data.Silos.Count() < 3 ? Take("buySilo", 1) : std::nullopt;
        if (what < 62) return Take("buyMole", 2);
        if (what < 66) return Take("buyScanner", 2);
        // Two times out of three the player wants more wagons. One press happens now and zero to
        // three follow in later calls.
        if (what < 74) return more = Any(3) != 0, presses = Any(4), SendWagon(more);
        if (what < 82) return AskAtPipe();
        if (what < 88) return AskForOffer();
        if (what < 95) return FastForward();
        const PixelPoint place{Between(200, 760), Between(150, 300)};
        // Only 95 leads to a closer look, while 96 to 99 do nothing.
        if (what > 95 || !IsFree(place)) return {};
        return Deed{.What = "look closer", .At = place, .IsDouble = true, .Counts = false};
    }

    // Returns the action to which the lesson's pointer points.
    std::optional<Deed> Follow() {
        auto& pointer = Gushmere::Client::LessonPointer::Of(*level);
        const std::string gesture = pointer.GetGesture();
        if (!pointer.IsFingerShown() || gesture == "Point") return {};
        const PixelPoint at = pointer.GetFingerPoint();
        if (const auto* asked = pointer.GetAskedWidget(); asked && gesture != "Hold") {
            auto* button = asked->Get<Button>();
            // A disabled button means that the lesson's step isn't possible yet.
            if (button && !button->Interactable) return {};
            if (button && Reaches(*asked)) {
                // A lesson that selects a tool lets the player place one object with it.
                if (asked->Get<BuyButton>()) wanted = 1;
                return Press(*button, "lesson");
            }
        }
        // The swipe length scales with the screen: 190 pixels at a height of 1080, 95 at 540.
        const float way = 190 * static_cast<float>(App.Screen.Height) / 1080;
        Deed deed{.What = "lesson", .At = at, .Counts = false};
        deed.IsDouble = gesture == "DoubleTap";
        deed.IsDrag = gesture.find("Drag") != std::string::npos || gesture.starts_with("Swipe");
        if (gesture == "Hold") deed.Hold = 1.8f;
        // With a tool in hand a tap places an object, so its success can be measured by the
        // purchases.
        if (gesture == "Tap" && FindInHand()) {
            deed.Counts = true;
            deed.Happened = [this, before = bought] { return bought > before; };
        }
        if (gesture == "TapDrag") {
            const auto mark = pointer.FindMark();
            if (!mark) return {};
            deed.To = *mark;
            deed.Counts = true;
            deed.Happened = [this, before = pipes] { return pipes > before; };
        }
        if (gesture == "TapDragUpRelease") deed.To = {at.X, at.Y + way};
        if (gesture == "TapDragDownRelease") deed.To = {at.X, at.Y - way};
        if (gesture == "SwipeDoubleAxis") deed.To = {at.X + way, at.Y - way};
        return deed;
    }

    // --- Selected tools
    BuyButton* FindInHand() {
        for (auto* tool : level->GetRoot().GetAllBelow<BuyButton>())
            if (tool->IsPlacing()) return tool;
        return nullptr;
    }
    std::optional<Deed> Take(const char* id, int most) {
        const Engine::Node* node = level->Find("hud")->Find(id);
        auto* tool = node ? node->Get<BuyButton>() : nullptr;
        if (!tool || !Reaches(node->Require<Button>()) || !tool->CanAfford() || tool->IsPlacing()) return {};
        // Gives 1 to most objects. The number is set before the tool is really in hand, and Put
        // counts it down.
        wanted = 1 + Any(most);
        Deed deed = Press(*tool, id);
        // The handle is tested before use, because the button can disappear with the level.
        deed.Happened = [this, tool = Engine::Handle<BuyButton>(tool)] {
            return FindLevel() && tool && tool->IsPlacing();
        };
        return deed;
    }
    std::optional<Deed> Put(BuyButton& tool) {
        const auto place = tool.CanPay() ? FindPlace(tool) : std::nullopt;
        if (!place) return {};
        Deed deed{.What = "place " + tool.GetNode().GetId(), .At = *place};
        deed.IsOnGround = tool.GetNode().GetId() == "buyScanner";
        if (deed.IsOnGround) deed.Hold = Between(0.5, 2.5);
        deed.Happened = [this, before = bought] { return bought > before; };
        // Checks the place again for the point that is passed in, since the level continues
        // between the decision and the click.
        deed.IsThere = [this, tool = Engine::Handle<BuyButton>(tool)](PixelPoint at) {
            if (!FindLevel() || !tool || !tool->IsPlacing() || !IsFree(at)) return false;
            const auto world = level->GetMainCamera()->ToWorld(at);
            return tool->CanPay() && tool->Fits(Gushmere::Client::GushmereHelper::Of(*level).ToGamePosition(world));
        };
        return deed;
    }
    std::optional<PixelPoint> FindPlace(const BuyButton& tool) {
        // Keeps 20 units away from the edges: a half width of 300 gives positions from -280 to
        // 279. A ground height of 120 gives depths from 10 to 114.
        const int half = Fix32::FloorToInt(Land().Config().LevelHalfWidth) - 20;
        const int depth = std::max(20, Fix32::FloorToInt(Land().Data().CurrentGroundHeight) - 15);
        for (int i = 0; i < 30 && tool.IsUnderground(); ++i) {
            const GamePosition at{Fix32(Any(2 * half) - half), Fix32(10 + Any(depth))};
            if (tool.Fits(at) && IsFree(ToPixels(at))) return ToPixels(at);
        }
        const Fix32 near = FindGoal();
        // Searches outwards from the goal in steps of 10. With a goal at 50 and a start of 20, it
        // tries 70, 30, 80, 20.
        for (Fix32 away(Any(4) * 10); away < half && !tool.IsUnderground(); away += Fix32(10)) {
            for (const Fix32 i : {near + away, near - away}) {
                // The tool must also fit five units to each side, so a slightly inaccurate click
                // still hits a valid place.
                const auto fits = [&](int beside) { return tool.Fits({i + Fix32(beside), Fix32(-15)}); };
                const GamePosition at{i, Fix32(-15)};
                if (i > -half && i < half && fits(0) && fits(-5) && fits(5) && IsFree(ToPixels(at)))
                    return ToPixels(at);
            }
        }
        return {};
    }
    // Returns the horizontal position of the shallowest oil well without a joint, or a random one if there is none.
    Fix32 FindGoal() {
        const Gushmere::Well* best = nullptr;
        for (const auto& well : Land().Data().Wells)
            if (IsWorthIt(well) && (!best || well.Position.J < best->Position.J)) best = &well;
        return best ? best->Position.I : Fix32(Any(200) - 100);
    }
    bool IsWorthIt(const Gushmere::Well& well) {
        // A well is served if an intact joint is attached to it or lies within its radius.
        return well.Supply.Oil > 0 && std::ranges::none_of(Land().Data().Elbows, [&](const Gushmere::Elbow& one) {
                   return !one.Destroyed &&
                          (one.Well() == &well || one.Position.DistanceTo(well.Position) < well.Radius);
               });
    }

    // --- Pipes, offers, wagons, time
    std::optional<Deed> LayPipe() {
        Gushmere::Elbow* from = nullptr;
        const Gushmere::Well* to = nullptr;
        // Also the maximum distance: of 250, 180 and 90, the first is ignored and the last wins.
        Fix32 nearest(220);
        for (Gushmere::Elbow& joint : Land().Data().Elbows) {
            if (joint.Destroyed || !joint.Done || joint.Company() || !CanBranchElbow(Land().Config(), joint)) continue;
            for (const auto& well : Land().Data().Wells) {
                const Fix32 far = joint.Position.DistanceTo(well.Position);
                if (far < nearest && IsWorthIt(well)) from = &joint, to = &well, nearest = far;
            }
        }
        if (!from) return {};
        const auto plan = Gushmere::Client::PipePlan::Make(Land(), *from, to->Position);
        const PixelPoint a = ToPixels(from->Position), b = ToPixels(to->Position);
        const auto canPay = [this, price = plan.Price] { return FindLevel() && price <= Land().Data().Money.Double(); };
        // The topmost object at the start must be a joint, or the drag would begin on something
        // else.
        if (plan.Refusal || !canPay() || !IsFree(a) || !IsFree(b) || !IsJoint(a)) return {};
        Deed deed{.What = "lay pipe", .At = a, .To = b, .IsDrag = true, .IsOnGround = true};
        deed.Happened = [this, before = pipes] { return pipes > before; };
        deed.IsThere = [=, this](auto) { return FindLevel() && canPay() && IsFree(a) && IsFree(b) && IsJoint(a); };
        return deed;
    }
    bool IsJoint(PixelPoint at) {
        const Engine::Node* top = FindTop(at);
        return top && top->GetInParents<Gushmere::Client::ElbowScript>();
    }
    // Success means that the offer is shown, so callers first make sure that none is open.
    // Otherwise the deed would count as done before the click.
    Deed Ask(Deed deed) {
        deed.Happened = [this] { return FindLevel() && Gushmere::Client::UpgradeButtonUI::Of(*level).IsShown(); };
        return deed;
    }
    std::optional<Deed> AskAtPipe() {
        std::vector<Gushmere::Pipe*> found;
        for (auto& pipe : Land().Data().Pipes)
            if (pipe.Done && !pipe.Destroyed && !pipe.Upgrading && !PipeIsMaxTier(Land().Config(), pipe))
                found.push_back(&pipe);
        if (found.empty() || IsToolInHand() || Gushmere::Client::UpgradeButtonUI::Of(*level).IsShown()) return {};
        const auto& pipe = Choose(found);
        const auto a = pipe.StartElbow().Position, b = pipe.EndElbow().Position;
        // The middle of the pipe, for example (20, 40) between (10, 20) and (30, 60). A short pipe
        // can be covered by its joints there, which the next line rules out.
        const PixelPoint at = ToPixels(a + (b - a) * Fix32(0.5));
        if (!IsFree(at) || !FindTop(at) || IsJoint(at)) return {};
        return Ask({.What = "tap pipe", .At = at, .IsThere = [this](PixelPoint at) {
                        return FindLevel() && IsFree(at) && FindTop(at) && !IsJoint(at);
                    }});
    }
    std::optional<Deed> AskForOffer() {
        std::vector<Gushmere::Client::OfferButton*> found;
        for (auto* one : level->GetRoot().GetAllBelow<Gushmere::Client::OfferButton>()) {
            // Offers with a negative price are skipped, and the next line requires more money than
            // the price, not just the same amount.
            const bool isOffered = Reaches(one->GetNode().Require<Button>()) && one->Price() >= 0;
            if (isOffered && one->Price() < Land().Data().Money.Double()) found.push_back(one);
        }
        if (found.empty() || IsToolInHand() || Gushmere::Client::UpgradeButtonUI::Of(*level).IsShown()) return {};
        return Ask(Press(Choose(found), "tap offer"));
    }
    std::optional<Deed> SendWagon(bool isMore) {
        std::vector<Gushmere::Client::UICompanyScript*> buyers;
        const auto getButton = [&](auto* one) -> Button& { return isMore ? *one->wagonUp : *one->wagonDown; };
        for (auto* one : level->GetRoot().GetAllBelow<Gushmere::Client::UICompanyScript>())
            if (one->controls->IsActive() && Reaches(getButton(one))) buyers.push_back(one);
        if (buyers.empty()) return {};
        auto& buyer = Choose(buyers);
        // Counts again on each call. The company is held by reference, so the callback below
        // checks for a level before it counts.
        const auto count = [this, &company = buyer.Shown()] { return WagonsOperating(Land().Data(), company); };
        Deed deed = Press(getButton(&buyer), isMore ? "plus" : "minus");
        deed.Happened = [=, this, before = count()] {
            return FindLevel() && (isMore ? count() > before : count() < before);
        };
        return deed;
    }
    std::optional<Deed> FastForward() {
        const Engine::Node& node = *level->Find("hud")->Find("fastForward");
        if (!Reaches(node.Require<Button>())) return {};
        Deed deed = Press(node.Require<Button>(), "fast forward");
        deed.Hold = Between(1, 5);
        deed.Happened = [this] { return FindLevel() && Gushmere::Client::LevelScript::Of(*level).isFastForwarding; };
        return deed;
    }

    double WorksOn = 0.3;  // the probability of continuing to work during a speech that allows it
    int wanted = 0;        // how many more objects to place with the current tool
    int presses = 0;       // how often to press the same button again, for more or fewer wagons
    // The first holds the direction for the queued presses, the second the decision for the text
    // in Read.
    bool more = false, goesOn = false;
    // Running totals across levels. They aren't reset, because only the difference to a captured
    // value matters.
    int bought = 0, pipes = 0;
    double readUntil = 0;
    Engine::Scene* level = nullptr;
    std::weak_ptr<Gushmere::Level> land;
    Base::Subscriptions events;
};
