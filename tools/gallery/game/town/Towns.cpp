#include <algorithm>
#include <filesystem>
#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/town/street/TownEnd.hpp"
#include "client/town/street/TownPauseMenu.hpp"
#include "client/tutorials/town/TargetPointer.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "tools/gallery/game/town/Town.hpp"

using namespace Gushmere::Client;

static void ShowBuildings(Gallery::Stage& stage, MainStreet& street, const std::string& town) {
    for (const auto& [type, name, kind, thanks] : Gushmere::Campaign::TownBuildings) {
        if (type == BuildingType::UNDERGROUND) continue;  // this building has a separate screen
        const MainStreetBuilding* building = street.FindBuilding(type);
        const std::string state = town + "-" + NameOf(type);
        if (!building || !building->GetNode().IsActiveInScene() || !stage.IsWanted(state)) continue;
        street.guyManager->EmptyQueueAndClosePanel();
        street.BuildingClicked(BuildingType::NONE);
        stage.Hand.Step(2);
        street.BuildingClicked(type);
        stage.Hand.Wait(3);
        stage.Save(state);
    }
}

// Shows each town in an early, a middle and a late year, and all its buildings in the late year.
PICTURES(town) {
    for (const std::string town : {"gushmere", "vantrel", "underground"}) {
        for (const auto& [when, occasion] : {std::pair{"early", 1}, {"middle", 3}, {"full", 9}}) {
            MainStreet& street = Gallery::OpenTown(stage, town, occasion);
            if (occasion == 3)
                stage.Hand.Move(stage.Hand.FindVisibleCentre("townhall"));  // a house lights up under the pointer
            stage.Hand.Step(2);
            stage.Save(town + "-" + when);
            if (occasion == 9) ShowBuildings(stage, street, town);
        }
    }
}

// The bank while the player chooses a loan.
PICTURES(loan) {
    MainStreet& street = Gallery::OpenTown(stage);
    street.guyManager->EmptyQueueAndClosePanel();
    street.BuildingClicked(BuildingType::BANK);
    stage.Hand.Wait(3);
    street.panel->OpenLoan();
    for (int i = 0; i < 3; ++i) stage.Hand.Click("plus");
    stage.Hand.Wait(1);
    stage.Save();
}

// The factory with the hand that points at a ticket, then with an animated upgrade and the hint to press it, then after
// buying it, and the street with the pause menu.
PICTURES(factory) {
    MainStreet& street = Gallery::OpenTown(stage);
    street.guyManager->EmptyQueueAndClosePanel();
    street.BuildingClicked(BuildingType::FACTORY);
    stage.Hand.Wait(3);
    TargetPointer& pointer = TargetPointer::Of(street.GetScene());
    pointer.target = *street.panel->tickets->GetRow(0)->GetNode().Find("button");
    stage.Hand.Wait(1);
    stage.Save("lesson");
    street.panel->Select(0);
    street.panel->pictureHint->SetActive(true);
    pointer.target = *street.panel->pictureHint;
    stage.Hand.Wait(2);
    stage.Save("picture");
    pointer.target = nullptr;
    stage.Hand.Click("confirmButton");
    stage.Hand.Wait(2);
    stage.Save("bought");
    street.BuildingClicked(BuildingType::NONE);
    street.pauseMenu->GetNode().SetActive(true);
    stage.Hand.Wait(1);
    stage.Save("pause");
}

// Shows each screen that covers the street, in its initial state. Other states of the screens have their own pictures.
PICTURES(screen) {
    const auto layouts = stage.App.Resources.GetDataFolder() / "layouts/screens";
    for (const auto& file : std::filesystem::directory_iterator(layouts)) {
        const std::string name = file.path().stem().string();
        if (file.is_directory() || !stage.IsWanted(name)) continue;
        const auto prepare = [](Gushmere::Campaign::CampaignData& data) {
            std::ranges::fill(data.LevelStocks, 12);
            float profit = 7400;
            for (auto& tenant : data.Tenants) tenant.LastProfit = std::exchange(profit, profit - 3100);
        };
        Gallery::OpenTown(stage, "gushmere", 5, prepare).OpenScreen("screens/" + name);
        stage.Hand.Wait(name == "profits" ? 4 : 2);
        stage.Save(name);
    }
}

// Shows how the mayor explains the aim and the town's shares.
PICTURES(shares) {
    for (const auto& [campaign, occasion] : {std::pair{"gushmere", 3}, {"underground", 9}}) {
        MainStreet& street = Gallery::OpenTown(stage, campaign, occasion, [&](Gushmere::Campaign::CampaignData& data) {
            const int stocks[]{11, 4, 21, 0};
            for (size_t i = 0; i < data.Tenants.size() && data.Occasion > 3; ++i) data.Tenants[i].Stocks = stocks[i];
            data.ActivePlayer().CurrentEstateID = 0;
        });
        street.guyManager->EmptyQueueAndClosePanel();
        street.BuildingClicked(BuildingType::TOWNHALL);
        stage.Hand.Wait(3);
        const auto tickets = BuildingOffers::Of(BuildingType::TOWNHALL).GetTickets(*TownState::Now());
        const auto aim = std::ranges::find(tickets, "townhall_aim", &TicketInfo::Label);
        street.panel->Select(static_cast<size_t>(aim - tickets.begin()));
        stage.Hand.Wait(1);
        stage.Save(campaign);
    }
}

// Cards of tenants who are rich, in debt and bankrupt; a scroll; and a rival's purchase.
PICTURES(cards) {
    MainStreet& street = Gallery::OpenTown(stage, "vantrel", 9, [](Gushmere::Campaign::CampaignData& data) {
        const auto& upgrades = data.Campaign->Upgrades;
        for (size_t i = 0; i < upgrades.size(); i += 2) data.Tenants[0].OwnedUpgrades.push_back(upgrades[i].Name);
        data.Tenants[0].SetMoney(1234567);
        data.Tenants[0].Stocks = 49;
        data.Tenants[0].Diamonds = 2;
        data.Tenants[0].Dynamites = 12;
        data.Tenants[1].SetMoney(-23400);
        data.Tenants[2].Away = true;
        data.Tenants[3].SetMoney(40000);
    });
    street.cards->GetCard(0).scroll->Slide(true);
    stage.Hand.Wait(1);
    stage.Save("open");
    street.cards->GetCard(0).scroll->Slide(false);
    CampaignManager::Instance()->CampaignData()->RivalAIBuyUpgrades();
    street.EnterTown();
    stage.Hand.Wait(1.4f);
    stage.Save("purchase");
}

// Pictures of the campaign's end: the sign for a won or lost town, a building behind it, and the wagon that starts a
// new game.
PICTURES(ending) {
    using Gushmere::Campaign::CampaignData;
    const auto end = [&](int shares) -> MainStreet& {
        MainStreet& street = Gallery::OpenTown(stage, "gushmere", 9, [&](CampaignData& data) {
            data.Occasion = data.Campaign->GetMaxOccasions() + 1;
            data.BonusIslandPlayed = true;
            data.Tenants[0].Stocks = shares;
            data.Tenants[1].Stocks = 100 - shares;
        });
        street.guyManager->EmptyQueueAndClosePanel();
        street.end->Show();
        stage.Hand.Wait(2);
        return street;
    };
    MainStreet& won = end(60);
    stage.Save("won");
    won.BuildingClicked(BuildingType::BANK);
    stage.Hand.Wait(3);
    stage.Save("bank");
    MainStreet& lost = end(20);
    lost.GetJill()->DisplayPanel();
    stage.Hand.Wait(1);
    stage.Save("anew");
    // Opens a town in which all land is used up, and the player owns no shares.
    Gallery::OpenTown(stage, "gushmere", 9, [](CampaignData& data) {
        data.Occasion = data.Campaign->GetMaxOccasions();
        for (size_t i = 0; i < data.Tenants.size(); ++i) data.Tenants[i].Stocks = static_cast<int>(i) * 12;
        data.FinishLevel({});
    });
    stage.Hand.Wait(5);
    stage.Save("out");
}

PICTURES(deal) {
    MainStreet& street = Gallery::OpenTown(stage, "gushmere", 9, [](Gushmere::Campaign::CampaignData& data) {
        data.SaloonOffers.clear();
        for (const auto& deal : data.Campaign->SaloonOffers) {
            const std::vector<Gushmere::Fix32> variations(deal.LevelModifiers.size(), Gushmere::Fix32::Zero());
            const int id = static_cast<int>(data.SaloonOffers.size()) + 1;
            data.SaloonOffers.emplace_back(id, deal, 0, 0, Gushmere::Fix32::Zero(), variations);
        }
    });
    street.BuildingClicked(BuildingType::SALOON);
    stage.Hand.Wait(3);
    const auto tickets = BuildingOffers::Of(BuildingType::SALOON).GetTickets(*TownState::Now());
    for (size_t i = 0; i < tickets.size(); ++i) {
        if (tickets[i].Action != TicketAction::TakeOffer) continue;
        street.panel->Select(i);
        stage.Hand.Wait(0.5f);
        stage.Save(std::to_string(i));
    }
}
