#pragma once
#include "client/town/street/MainStreet.hpp"
#include "tests/client/ClientGame.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"
#include "tools/gallery/game/town/OnlineCampaign.hpp"

// A game in the town of an online campaign. To change the server's answers, do so before calling OpenTown.
struct OnlineGame : ClientGame {
    explicit OnlineGame(int occasion, const std::string& definition = "gushmere_mpmap")
        : Server(Gallery::FakeServer::Open(App, {})), Campaign(occasion, definition) {}
    void OpenTown() {
        Campaign.Open();
        Hand.Step(3);
    }
    Gushmere::Client::MainStreet& Street() {
        return Gushmere::Client::MainStreet::Of(*App.FindScene(Gushmere::Client::SceneSwitcher::TownSceneName));
    }
    Gushmere::Campaign::TenantData& Player() { return Campaign.Data().ActivePlayer(); }
    bool IsShown(const std::string& id) {
        const auto* screen = Street().GetOpenScreen();
        return screen && std::ranges::any_of(screen->GetNode().FindAll(id), &Engine::Node::IsActiveInScene);
    }

    Gallery::FakeServer::Answers& Server;
    Gallery::OnlineCampaign Campaign;
};
