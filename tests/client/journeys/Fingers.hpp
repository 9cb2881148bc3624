#pragma once
#include <algorithm>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Pointers.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Button.hpp"

// Simulates a player who can only click what is visible.
template <class Game>
struct Fingers : Game {
    using Game::App;
    using Game::Game;
    using Game::Hand;

    // Returns all buttons that can be clicked now, from front to back.
    std::vector<Engine::Button*> GetButtons() {
        std::vector<Engine::Button*> found;
        const std::vector<Engine::Scene*> scenes = App.GetScenes();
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
        const auto point = App.Pointers.FindVisibleCentre(wanted.GetNode());
        if (!point) return false;
        const auto& hits = App.Renderer.HitTest(*point);
        const Engine::Node* at = hits.empty() ? nullptr : hits.front().At;
        while (at && at != &wanted.GetNode()) at = at->GetParent();
        return at != nullptr;
    }
    virtual ~Fingers() = default;
    virtual void Touch(const Engine::Component& thing) {
        Hand.Click(*App.Pointers.FindVisibleCentre(thing.GetNode()));
        Hand.Wait(0.3f);
    }
    // Presses the first of these buttons that is available. Returns false if none is.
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

    // Simulates a visit to a building in town: borrows missing money, buys what is marked as new, and leaves.
    bool BuyNewOffers(bool needsMoney) {
        if (needsMoney && PressAny({"plus"})) {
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

    std::string Last;  // the button that was pressed last
};
