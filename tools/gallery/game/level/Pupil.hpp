#pragma once
#include <algorithm>
#include <functional>
#include <string>

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "client/hud/BuyButton.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/tutorials/level/LessonPointer.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Hand.hpp"
#include "engine/render/Camera.hpp"

// Simulates a player without any knowledge of the game, who reads messages, confirms them, and repeats the gestures of
// the pointing finger at the place where it points. If this player doesn't know what to do next, the lesson lacks a
// step.
class Pupil {
public:
    Pupil(Engine::App& app, Engine::Hand& hand) : app(app), hand(hand) {}

    // Called for each new message before it is read.
    std::function<void(const std::string& words)> Reads;
    std::string LastRead;

    // Performs one action. Returns false if the player can only wait.
    bool Act() {
        if (!FindLevel()) return false;
        hand.Wait(0.2f);  // time to look at the screen; the level may end during this wait
        Engine::Scene* level = FindLevel();
        if (!level) return false;
        // Dismisses dialogs that have nothing to do with the lesson.
        for (const auto button : {&Popup::cancelButton, &Popup::okButton}) {
            const Popup* popup = FindPopup(button);
            if (!popup) continue;
            hand.Click((popup->*button)->GetNode().GetPixelPosition());
            return true;
        }
        const auto& guys = Gushmere::Client::GuyManager::Of(*level);
        if (guys.HasActivePanel() && !guys.IsPanelOpen()) return false;  // a person is about to speak
        if (Read(*level)) return true;
        if (const auto* panel = FindPanel(*level); panel && panel->OkButton->GetNode().IsActive()) {
            hand.Click(panel->OkButton->GetNode().GetPixelPosition());
            return true;
        }
        const auto& pointer = Gushmere::Client::LessonPointer::Of(*level);
        if (!pointer.IsFingerShown()) return TryTool(*level);
        Follow(pointer);
        return true;
    }

private:
    using Popup = Gushmere::Client::GlobalPopup;

    Engine::Scene* FindLevel() const {
        Engine::Scene* level = app.FindScene("level");
        return level && level->IsActive() && !level->IsClosing() ? level : nullptr;
    }

    static Gushmere::Client::GuyPanel* FindPanel(Engine::Scene& level) {
        Engine::Node* node = level.Find("speech/guyPanel");
        return node && node->IsActiveInScene() ? node->Get<Gushmere::Client::GuyPanel>() : nullptr;
    }

    const Popup* FindPopup(Engine::Child<Engine::Button> Popup::*button) const {
        for (Engine::Scene* scene : app.GetScenes()) {
            for (const auto* popup : scene->GetRoot().GetAllBelow<Popup>()) {
                if ((popup->*button)->GetNode().IsActiveInScene()) return popup;
            }
        }
        return nullptr;
    }

    // Reads a new message: waits as long as a player needs for it, at 12 letters or 5 Chinese characters a second.
    // Returns false if there is no new message.
    bool Read(Engine::Scene& level) {
        const auto* panel = FindPanel(level);
        if (!panel || panel->Dialog->Text == LastRead) return false;
        LastRead = panel->Dialog->Text;
        if (Reads) Reads(LastRead);
        const auto letters = std::ranges::count_if(LastRead, [](char c) { return (c & 0xC0) != 0x80; });
        const bool isChinese = Gushmere::Client::Localization::LanguageName == "chinese";
        hand.Wait(static_cast<float>(letters) / (isChinese ? 5.f : 12.f));
        return true;
    }

    // Uses the selected tool somewhere in the ground if a lesson asks for it without pointing at a place.
    bool TryTool(Engine::Scene& level) {
        const auto* owner = Gushmere::Client::PlacementMode::Of(level).GetOwner();
        const auto* tool = owner ? owner->GetNode().Get<Gushmere::Client::BuyButton>() : nullptr;
        if (!FindPanel(level) || !tool || !tool->IsUnderground()) return false;
        const Engine::PixelPoint place = level.GetMainCamera()->ToPixels({0, -8});
        hand.Press(place), hand.Wait(1.5f), hand.Release(place);
        return true;
    }

    void Follow(const Gushmere::Client::LessonPointer& pointer) {
        const std::string& gesture = pointer.GetGesture();
        const Engine::PixelPoint at = pointer.GetFingerPoint();
        const float way = 190 * static_cast<float>(app.Screen.Height) / 1080;
        if (gesture == "Tap") return hand.Click(at);
        if (gesture == "DoubleTap") return hand.Click(at), hand.Click(at);
        if (gesture == "Hold") return hand.Press(at), hand.Wait(1.5f), hand.Release(at);
        if (gesture == "TapDrag") return hand.Drag(at, pointer.FindMark().value(), 20);  // drags to the marked place
        if (gesture == "TapDragUpRelease") return hand.Drag(at, {at.X, at.Y + way}, 20);
        if (gesture == "TapDragDownRelease") return hand.Drag(at, {at.X, at.Y - way}, 20);
        if (gesture == "SwipeDoubleAxis") return hand.Drag(at, {at.X + way, at.Y - way}, 20);
    }

    Engine::App& app;
    Engine::Hand& hand;
};
