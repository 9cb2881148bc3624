/*
 * Takes pictures of what the player can be offered in a level: a company's deal, the refund for
 * leaving, upgrades and pipes. Each set starts its own level and changes the level's data
 * directly, so that the wanted state comes about quickly. The upgrade offers are collected from
 * the buttons in the scene and shown in the shared panel one at a time.
 */
#include <algorithm>

#include "client/hud/menus/MenuListener.hpp"
#include "client/hud/upgrades/OfferButton.hpp"
#include "client/hud/upgrades/UpgradeButtonUI.hpp"
#include "client/level/pipes/PipeOffers.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

PICTURES(deals) {
    Engine::Scene& scene = Gallery::PlayLevel(stage, "fertile", Gallery::SpringTick, [](LevelConfig& rules) {
        rules.CompanyDealStart = Fix32(1200);
        rules.CompanyDealReduction = Fix32(100);
    });
    stage.Save();
    stage.Hand.Click("deal");
    stage.Save("called");
    stage.Hand.Wait(4);
    stage.Save("offer");
    Level& level = *LevelScript::Of(scene).level;
    // Makes the first company accept by a direct call, so the picture doesn't depend on when it
    // would do so by itself.
    level.CompanyTakeDeal(level.Data().Companies[0]);
    stage.Hand.Wait(4);
    stage.Save("taken");
    // Makes sure that every line of the refund shows an amount.
    level.Data().EstatePrice = 3000;
    level.CheatOilToCompany(0, Fix32(50));
    level.DoTick();
    level.Stats->AddSpillage(Fix64(20), 0);
    // Both questions are cancelled after their picture, so the level goes on and the second menu
    // can still be opened.
    for (const auto& [menu, button] :
         {std::pair("calendarMenu", "withdrawLease"), std::pair("pauseMenu", "endLevel")}) {
        MenuListener::Of(scene).OpenMenu(menu);
        stage.Hand.Step(2);
        stage.Hand.Click(button);
        stage.Hand.Wait(1);
        stage.Save(button);
        stage.Hand.Click("cancelButton");
        stage.Hand.Step(2);
        MenuListener::Of(scene).CloseAll();
    }
}

// One example of each kind of offer.
PICTURES(offer) {
    Engine::Scene& scene = Gallery::PlayLevel(stage, "fertile", 0, Gallery::EnableOffers);
    Level& level = *LevelScript::Of(scene).level;
    level.Data().Money = Fix64(30000);
    // Tries places one unit further right each time until `fits` agrees, then buys there: if -250
    // and -249 are taken, it builds at -248. Nothing limits the search, so there must be a free
    // place to the right of `from`.
    const auto build = [](int from, auto fits, auto buy) {
        while (!fits(Fix32(from))) ++from;
        return buy(Fix32(from));
    };
    const auto buildSilo = [&](int from) {
        return build(
            from, [&](Fix32 i) { return SiloFits(level.Data(), level.Config(), i); },
            [&](Fix32 i) { return level.BuySilo(i); });
    };
    build(
        -250, [&](Fix32 i) { return RigFits(level.Data(), level.Config(), i); },
        [&](Fix32 i) { return level.BuyRig(i); });
    buildSilo(-100);
    for (int i = 0; i < 2; ++i) {
        // The loop upgrades the silo until it has the highest tier or an upgrade is refused. The
        // silo built at -100 before keeps its first tier, so both states are in the level.
        Silo* silo = buildSilo(50);
        while (silo && !SiloIsMaxTier(level.Config(), *silo) && level.UpgradeSilo(*silo)) continue;
    }
    stage.Hand.Wait(2);
    std::vector<std::string> shown;
    for (OfferButton* offer : scene.GetRoot().GetAllBelow<OfferButton>()) {
        const std::string id = offer->GetNode().GetId();
        // Several buildings can carry buttons with the same id. The first active one stands for
        // all, which also keeps the pictures' names unique.
        if (!offer->GetNode().IsActiveInScene() || std::find(shown.begin(), shown.end(), id) != shown.end()) continue;
        shown.push_back(id);
        // Text and price come from the real offer, but BuyCallback refuses and IsOffered agrees
        // each time. Showing an offer therefore buys nothing.
        UpgradeButtonUI::Of(scene).Show({.Description = [offer] { return offer->Description(); },
                                         .Price = [offer] { return offer->Price(); },
                                         .BuyCallback = [] { return false; },
                                         .IsOffered = [] { return true; },
                                         .Owner = &offer->GetNode()});
        stage.Save(id);
        UpgradeButtonUI::Of(scene).Hide();
    }
    stage.Hand.Click("upgradeWagons");
    stage.Hand.Step(2);
    stage.Save("upgradeWagons");
}

// The offers for upgrading a pipe, at places where many pipes lie side by side.
PICTURES(pipe_offer) {
    Engine::Scene& scene = Gallery::PlayLevel(stage);
    const GushmereHelper& places = GushmereHelper::Of(scene);
    int count = 0;
    for (const Pipe& pipe : LevelScript::Of(scene).level->Data().Pipes) {
        // Halfway between the two ends: elbows at 0, 0 and 10, 40 give 5, 20.
        const GamePosition middle = (pipe.StartElbow().Position + pipe.EndElbow().Position) / Fix32(2);
        // The count is checked first, so the focus no longer moves after the third picture. Pipes
        // for which SetFocus returns false take no number, and the pictures are called 1, 2 and 3.
        if (count < 3 && PipeOffers::Of(scene).SetFocus(places.ToWorldPosition(middle), 1))
            stage.Save(std::to_string(++count));
    }
}
