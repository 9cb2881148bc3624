#pragma once
#include <cmath>
#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <string>

#include "client/foundation/widgets/InputOccluder.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/menus/MenuListener.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/tutorials/level/LessonPointer.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/scene/Chance.hpp"
#include "tests/client/journeys/Tourist.hpp"

// An action that the simulated player intends, and how to find out whether it worked.
struct Deed {
    std::string What;
    Engine::PixelPoint At{}, To{};
    bool IsDrag = false, IsDouble = false, NeedsTool = false;
    bool IsOnGround = false;  // true if the pointer follows its target in the level while the view scrolls
    bool Counts = true;       // false if it doesn't matter whether the action has an effect, as for a look around
    float Hold = 0.07f;       // how long the button is held, in seconds
    std::function<bool()> Happened = [] { return true; };
    // Returns whether the target can be clicked at that point.
    std::function<bool(Engine::PixelPoint)> IsThere = [](auto) { return true; };
    // Returns the current position of a moving target.
    std::function<std::optional<Engine::PixelPoint>()> Where = [] { return std::nullopt; };
};

// How long the frames of a simulated machine take, in seconds.
struct FramePace {
    double Shortest = 0, Longest = 0;  // in seconds; if both are 0, each frame takes 1/60 s
    double Stalls = 0;                 // the share of frames that take half a second
};

// Simulates a player who clicks 0.3 to 0.8 seconds after seeing the target. In the meantime, somebody may have started
// to speak, or a button may have disappeared. A click without any effect counts as lost if its target was still there
// in the last picture that the player saw.
struct Latecomer : Tourist {
    Latecomer(unsigned seed, const std::string& campaign, const FramePace& pace = {})
        : Tourist(campaign), Random(seed), Pace(pace) {
        Gushmere::Client::Settings::ShowTutorials.Set(true);
        App.Members.Add<Engine::Chance>([this] { return uint64_t{Random()}; });
        Campaigns.CurrentSaveName = campaign;
        Campaigns.StartCampaign(Campaigns.FindCampaign(campaign), static_cast<int>(seed), "");
        Scenes.Reset({Gushmere::Client::GameType::Campaign});
        Scenes.HandOver.Town.IsSameVisit = false;
        RunsErrands = Any(3) != 0;
        frames = App.FrameBegan.Subscribe([this](auto&, float seconds) { Watch(seconds); });
        Campaigns.IsInitialTutorial() ? Scenes.LoadLevel() : Scenes.LoadScene("town");
        Hand.Step(3);
    }

    int Any(int count) { return static_cast<int>(Random() % static_cast<unsigned>(count)); }
    double Part() { return (Random() % 100000) / 100000.0; }
    bool Mostly(double part) { return Part() < part; }
    float Between(double a, double b) { return static_cast<float>(a + (b - a) * Part()); }
    int GetYear() { return !Campaigns.CampaignSave || Campaigns.IsInitialTutorial() ? 0 : Data().Occasion; }

    Engine::Scene* FindLevel() {
        auto* scene = App.FindScene("level");
        return scene && scene->IsActive() && !scene->IsClosing() ? scene : nullptr;
    }
    bool IsPlaying() {
        auto* scene = FindLevel();
        return scene && !Gushmere::Client::LevelScript::Of(*scene).level->Data().Done;
    }
    const Gushmere::Client::GuyPanel* FindWords() {
        auto* scene = FindLevel();
        if (!scene) return nullptr;
        const auto& guys = Gushmere::Client::GuyManager::Of(*scene);
        return guys.IsPanelOpen() ? guys.guyPanel.Get() : nullptr;
    }

    // --- Perception. A button that is blocked without a visible sign looks available. A button that is dimmed, or
    // behind a message that needs an answer, looks blocked, even if a late click would still work.
    bool LooksShut(Engine::PixelPoint at, const Engine::Node* thing = nullptr) {
        const Engine::Node& shade = *FindLevel()->Find("lesson/shade");
        const auto* occluder = shade.Get<Gushmere::Client::InputOccluder>();
        const Engine::Rect hole = occluder->GetHole();
        const auto* words = FindWords();
        for (; words && thing; thing = thing->GetParent())
            if (thing == &words->GetNode()) return false;
        constexpr float Dim = 0.15f;
        if (shade.GetOpacity() > Dim && !hole.Contains(shade.FromPixels(at))) return true;
        if (!words || !words->inputBlocker->GetNode().IsActiveInScene()) return false;
        const bool isFresh = Played - wordsSince < Engine::ClickGuard::GraceSeconds + 0.1;
        return isFresh ? !Gushmere::Client::LessonPointer::Of(*FindLevel()).GetAskedWidget()
                       : words->inputBlocker->GetHole().IsEmpty();
    }
    const Engine::Node* FindTop(Engine::PixelPoint at) {
        if (LooksShut(at)) return nullptr;
        for (const auto& hit : App.Renderer.HitTest(at))
            if (!IsUnseen(*hit.At)) return hit.At;
        return nullptr;
    }
    bool Reaches(const Engine::Node& node) {
        const auto point = App.Pointers.FindVisibleCentre(node);
        return point && IsAt(*point, node);
    }
    // Returns whether the player would expect a click at that point to reach the node.
    bool IsAt(Engine::PixelPoint point, const Engine::Node& node) {
        if (!node.IsActiveInScene() || (FindLevel() && LooksShut(point, &node))) return false;
        for (const auto& hit : App.Renderer.HitTest(point)) {
            if (IsUnseen(*hit.At)) continue;
            const Engine::Node* at = hit.At;
            while (at && at != &node) at = at->GetParent();
            return at != nullptr;
        }
        return false;
    }
    bool Reaches(const Engine::Control& one) {
        return one.GetNode().IsActiveInScene() && one.Interactable && Reaches(one.GetNode());
    }
    // Returns whether the ground at that point can be clicked, without a button over it.
    bool IsFree(Engine::PixelPoint at) {
        constexpr float Rim = 8;
        const Engine::Rect window{{Rim, Rim}, {App.Screen.Width - Rim, App.Screen.Height - Rim}};
        if (!window.Contains({at.X, at.Y}) || LooksShut(at)) return false;
        const auto& hits = App.Renderer.HitTest(at);
        return std::ranges::none_of(hits, [&](const auto& hit) { return hit.At->IsOnCanvas() && !IsUnseen(*hit.At); });
    }

    // --- Actions. A click was successful if any object reacted to it.
    Deed Press(const Engine::Component& thing, std::string what) {
        Deed deed{.What = std::move(what), .At = *App.Pointers.FindVisibleCentre(thing.GetNode())};
        const std::string& id = thing.GetNode().GetId();
        const bool actsAtOnce = id.starts_with("wagon") || id == "fastForward";
        const auto heard = std::make_shared<bool>(false);
        const auto listening = std::make_shared<Base::Subscriptions>();
        for (const Engine::Node* at = &thing.GetNode(); at; at = at->GetParent()) {
            auto* one = at->Get<Engine::Touchable>();
            if (!one || (!one->Clicked && !one->Pressed && !one->Released)) continue;
            auto& signal = one->Clicked && !actsAtOnce ? one->Clicked : one->Pressed ? one->Pressed : one->Released;
            *listening += signal.Subscribe([heard](auto&, const auto&) { *heard = true; });
            break;
        }
        deed.Happened = [heard, listening] { return *heard; };
        const Engine::Handle<const Engine::Node> target(thing.GetNode());
        deed.Where = [this, target] { return target ? App.Pointers.FindVisibleCentre(*target) : std::nullopt; };
        deed.IsThere = [this, target](Engine::PixelPoint at) {
            const auto* control = target ? target->Get<Engine::Control>() : nullptr;
            return target && (!control || control->Interactable) && IsAt(at, *target);
        };
        return deed;
    }

    // What the simulated player has aimed at.
    struct Aim {
        Engine::PixelPoint At;  // the target's position in the last frame that the player has seen
        bool WasSeen = true;    // whether the target was there in that frame
        bool IsThere = true;    // whether the target is there in the frame that is being drawn
    };
    // Moves the pointer to the target. This takes the player's reaction time.
    Aim Approach(const Deed& deed) {
        const Engine::PixelPoint from = App.Input.GetPointer();
        // If the pointer is already at the target, the player waits longer, because the game ignores quick repeated
        // clicks.
        const bool isHere = (from - deed.At).Length() < 40;
        const double wait = Between(isHere ? 0.5 : 0.3, 0.8), aims = std::min<double>(wait, Between(0.16, 0.4));
        // The time at which the player clicks. The reaction time begins at the end of the next frame, when the player
        // sees the current picture.
        const double presses = App.GetWallTime() + Hand.FrameSeconds + wait;
        Aim aim{deed.At};
        Engine::PixelPoint next = aim.At;  // the target's position in the frame that is being drawn
        while (App.GetWallTime() + Hand.FrameSeconds < presses) {
            const double left = presses - App.GetWallTime() - Hand.FrameSeconds;
            if (left < aims) {
                const auto part = static_cast<float>(1 - left / aims);
                App.Input.Push({.What = Engine::InputEvent::Kind::Move, .Position = GetPoint(from, aim.At, part)});
            }
            Hand.Step();
            aim.At = std::exchange(next, deed.Where().value_or(next));
            aim.WasSeen = std::exchange(aim.IsThere, deed.IsThere(next));
        }
        return aim;
    }

    // Clicks or drags at a point. Returns whether this had an effect, and sets `taker` to the object that took the
    // press.
    bool PressAndRelease(const Deed& deed, Engine::PixelPoint at, std::string& taker) {
        const Engine::PixelPoint end = deed.IsDrag ? deed.To : at;
        const auto getCamera = [&] { return deed.IsOnGround && FindLevel() ? FindLevel()->GetMainCamera() : nullptr; };
        const Engine::Vec2 goal = getCamera() ? getCamera()->ToWorld(end) : Engine::Vec2{};
        const auto getEnd = [&] { return getCamera() ? getCamera()->ToPixels(goal) : end; };
        Hand.Press(at);
        const auto* selected = App.Pointers.GetSelected();
        taker = selected ? selected->GetNode().GetPath() : "nothing";
        if (deed.IsDrag) {
            const int steps = Hand.CountFrames(Between(0.2, 0.46));
            for (int i = 1; i <= steps; ++i)
                Hand.Move(GetPoint(at, getEnd(), static_cast<float>(i) / static_cast<float>(steps)));
            Hand.Wait(0.05f);
        }
        bool hasHappened = false;
        for (int i = Hand.CountFrames(deed.Hold); i > 0; --i) Hand.Move(getEnd()), hasHappened |= deed.Happened();
        Hand.Release(getEnd());
        if (deed.IsDouble) Hand.Wait(0.06f), Hand.Press(at), Hand.Wait(0.05f), Hand.Release(at);
        for (int i = Hand.CountFrames(0.33f); i > 0 && !hasHappened; --i) hasHappened = deed.Happened(), Hand.Step();
        return hasHappened;
    }

    // Performs the action after the simulated player's reaction time. Returns false if it had no effect.
    bool Do(const Deed& deed) {
        const std::string before = Describe(deed.At);
        const bool wasPlaying = IsPlaying();
        const Aim aim = Approach(deed);
        const std::string then = Describe(aim.At);
        std::string taker;
        const bool hasHappened = PressAndRelease(deed, aim.At, taker);
        if (!deed.Counts) return true;
        ++Pressed;
        const bool hasEnded = wasPlaying && !IsPlaying();  // whether the year has ended since the click
        if (hasHappened || hasEnded || !aim.WasSeen) return true;
        Lost.push_back("year " + std::to_string(GetYear()) + ", " + deed.What + ": " + before + " -> " + then +
                       (aim.IsThere ? "" : " (gone since)") + ", taken by " + taker);
        return false;
    }

    // Clicks an object. In town, waits until it is visible.
    void Touch(const Engine::Component& thing) override {
        const bool isLevel = FindLevel();
        for (int i = 0; i < 40 && !isLevel && !App.Pointers.CanReach(thing.GetNode()); ++i) Hand.Wait(0.2f);
        if (!isLevel && !App.Pointers.CanReach(thing.GetNode()))
            return Hand.Click(*App.Pointers.FindVisibleCentre(thing.GetNode()));
        Do(Press(thing, thing.GetNode().GetId()));
        Hand.Wait(0.1f);
    }
    void ReadInTown() {
        auto* town = App.FindScene("town");
        if (!town || !town->IsActive()) return;
        for (const auto* panel : town->GetRoot().GetAllBelow<Gushmere::Client::GuyPanel>()) {
            if (!panel->GetNode().IsActiveInScene() || panel->Dialog->Text == Read) continue;
            Read = panel->Dialog->Text;
            Hand.Wait(static_cast<float>(Read.size()) / 18 * Between(0.3, 1));
        }
    }

    std::mt19937 Random;
    const FramePace Pace;
    int Pressed = 0;
    std::vector<std::string> Lost;
    std::string Read;   // the text of the last message that the player has read
    double Played = 0;  // play time in seconds
    // The total time, in seconds, during which a lesson demanded an action and the player couldn't close its message.
    double AskedFor = 0;

private:
    void Watch(float seconds) {
        if (Pace.Longest > 0) Hand.FrameSeconds = Mostly(Pace.Stalls) ? 0.5f : Between(Pace.Shortest, Pace.Longest);
        Played += seconds;
        const auto* panel = FindWords();
        const std::string now = panel ? panel->Dialog->Text : "";
        if (now != words) wordsSince = Played;
        const bool isAsked = panel && !panel->OkButton->GetNode().IsActive();
        AskedFor = isAsked && now == words ? AskedFor + seconds : 0;
        words = now;
    }
    static Engine::PixelPoint GetPoint(Engine::PixelPoint from, Engine::PixelPoint to, float part) {
        return {from.X + (to.X - from.X) * part, from.Y + (to.Y - from.Y) * part};
    }
    bool IsUnseen(const Engine::Node& mask) {
        const auto* occluder = mask.Get<Gushmere::Client::InputOccluder>();
        return occluder && occluder->GetHole().IsEmpty() && !FindWords();
    }
    // Describes what is at the given point, which tool is selected and what is being said.
    std::string Describe(Engine::PixelPoint at) {
        const auto& hits = App.Renderer.HitTest(at);
        std::string seen = hits.empty() ? "nothing" : hits.front().At->GetPath();
        auto* scene = FindLevel();
        if (!scene) return seen;
        if (Gushmere::Client::PlacementMode::Of(*scene).IsActive()) seen += ", tool in hand";
        if (const auto* words = FindWords()) return seen + ", \"" + words->Dialog->Text.substr(0, 40) + "\"";
        return seen + (Gushmere::Client::GuyManager::Of(*scene).HasActivePanel() ? ", somebody comes" : "");
    }

    std::string words;
    double wordsSince = 0;
    Base::Subscription frames;
};
