#include "client/screens/underground/UndergroundScript.hpp"

#include <algorithm>
#include <utility>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TenantNames.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(CabinetShutter);
ENGINE_COMPONENT(UndergroundScript);

void CabinetShutter::StartMove(size_t index) {
    StopRoutines();
    StartRoutine(ShutterMove(index));
}

Routine CabinetShutter::ShutterMove(size_t index) {
    const float length = moveTimes.at(index), target = targetPositions.at(index);
    PlaySound(*this, "town/shutter_up");
    for (float time = 0; time < length;) {
        co_await NextFrame{};
        time = std::min(time + GetClock().Delta, length);
        GetNode().SetPosition({0, target * Ease::InOut(time / length)});
    }
}

constexpr float FirstHatch = 0.5f, NextHatch = 0.25f;  // seconds until the first hatch opens, and between the others

static std::string Describe(const std::string& title, const std::string& text) {
    return "<size=120%>" + Localization::GetString(title) + "</size><br>" + Localization::GetString(text);
}

// ---- Setting up the screen

void UndergroundScript::Created() {
    Listen(closeButton->Clicked, [this] { Close(); });
    Listen(bonusIslandButton->Clicked, &UndergroundScript::PlayBonusIsland);
    Listen(wall->Clicked, [this] { UpdateToolTip({}); });
    completeGraphic->SetActive(false);
}

void UndergroundScript::Start() {
    SetupCabinet();
    Events().Raise(Events().CreateUnderground, {[this](auto& market) { SetupMarket(market); }});
    tenantName->Text = GetTenantName(Player().Name);
    purse->Show(Player().Money());
    wasComplete = GetCollection().IsComplete();
    if (wasComplete) AchievementManager::Instance()->EarnAchievement("ach_artefacts_all");
    Listen(Events().Changed, &UndergroundScript::Refresh);
    Refresh();
    const int area = Data().GetCurrentAreaIndex();
    const size_t last = cabinetShutter->targetPositions.size() - 1;
    cabinetShutter->StartMove(area < 0 ? last : std::min(last, static_cast<size_t>(area)));
}

void UndergroundScript::SetupCabinet() {
    const Campaign::Campaign& definition = *Data().Campaign;
    for (const Campaign::Artifact& artifact : definition.Artifacts) {
        const auto area = static_cast<size_t>(std::max(0, definition.ProvinceOrder(artifact.Province)));
        auto& place = shelves.at(std::min(area, shelves.size() - 1))
                          ->AddTemplate(artifactPrefab, artifact.Name)
                          .Require<ArtifactUI>();
        place.Setup(artifact.Name, static_cast<int>(area) + 1);
        Listen(place.GetNode().Require<Touchable>().Clicked,
               [this, name = artifact.Name] { UpdateToolTip(name == selected ? std::string() : name); });
        collection.emplace_back(place);
    }
    infoArea->SetActive(false);
    infoText->Text = Describe("collection_selection_none_title", "collection_selection_none_text");
}

void UndergroundScript::SetupMarket(std::vector<Campaign::ArtifactMarketOffer>& market) {
    artifactMarketOffers = &market;
    for (size_t i = 0; i < market.size(); ++i) {
        auto& stall = stalls->AddTemplate(offerPrefab, "offer" + std::to_string(i + 1)).Require<OfferUI>();
        stall.Hide();
        stall.OpenAfter(FirstHatch + static_cast<float>(i) * NextHatch);
        Listen(stall.trade->Clicked, [this, i] { MarketplaceAction(i); });
        offers.emplace_back(stall);
    }
}

// ---- Showing the current state

void UndergroundScript::Refresh() {
    const ArtifactCollection found = GetCollection();
    RefreshCabinet();
    SetMarketplaceOffers();
    bonusIslandButton->GetNode().SetActive(found.MaySailToBonusIsland());
    speechBalloonText->Text = Localization::GetString(found.GetSpeechKey());
}

void UndergroundScript::RefreshCabinet() {
    const ArtifactCollection found = GetCollection();
    for (const auto& [artifact, count] : Player().Artifacts) {
        if (!Find(artifact)) {
            Base::Log("UndergroundScript")
                .Error("Couldn't find the artifact in the collection to update! Check the names!");
        }
    }
    for (const auto& place : collection) place->SetAmount(found.GetCount(place->name));
    collectionCompletion->Text =
        std::to_string(found.GetUniqueArtifactCount()) + "/" + std::to_string(collection.size());
}

void UndergroundScript::SetMarketplaceOffers() {
    const ArtifactCollection found = GetCollection();
    for (size_t i = 0; i < offers.size(); ++i) {
        if (!found.IsOpen(artifactMarketOffers->at(i))) {
            offers[i]->Hide();
            continue;
        }
        const Campaign::ArtifactMarketOffer& offer = artifactMarketOffers->at(i);
        const bool traderBuys = offer.Type == Campaign::ArtifactOfferType::Buy;
        offers[i]->Show(offer, traderBuys ? buyingOfferColor : sellingOfferColor,
                        traderBuys ? nullptr : GetPriceRefusal(Data(), offer.Price));
    }
}

ArtifactUI* UndergroundScript::Find(const std::string& artifact) const {
    const auto place = std::ranges::find(collection, artifact, [](const auto& one) { return one->name; });
    return place == collection.end() ? nullptr : &**place;
}

// ---- Looking at an artefact

void UndergroundScript::UpdateToolTip(const std::string& artifactName) {
    if (selected == artifactName) return;
    selected = artifactName;
    for (const auto& place : collection) place->Select(place->name == selected);
    const ArtifactUI* place = Find(selected);
    infoArea->SetActive(place != nullptr);
    PlaySound(*this, place ? "town/artefact_selected" : "town/artefact_deselected");
    infoText->Text = place ? Describe("artefact_name_" + selected, "artefact_desc_" + selected)
                           : Describe("collection_selection_none_title", "collection_selection_none_text");
    if (!place) return;
    areaText->Text = Localization::GetString("province", {"number", std::to_string(place->availableInArea)});
}

// ---- Trading

// Buys or sells the offered artefact. Raises an event first, whose listener records and saves the trade before the
// animation begins.
void UndergroundScript::MarketplaceAction(size_t index) {
    Campaign::ArtifactMarketOffer& offer = artifactMarketOffers->at(index);
    if (!GetCollection().IsOpen(offer)) return;
    if (GetCollection().WouldBreakCollection(offer)) {
        speechBalloonText->Text = Localization::GetString("collection_speech_lastartefact");
        return PlaySound(*this, "level/invalid_placement");
    }
    const bool playerBuys = offer.Type == Campaign::ArtifactOfferType::Sell;
    Events().Raise(playerBuys ? Events().BuyArtifact : Events().SellArtifact, {offer});
    if (!offer.Taken) return;
    Node& hatch = offers.at(index)->GetNode();
    playerBuys ? purse->Pay(offer.Price, hatch) : purse->Earn(offer.Price, hatch);
    ArtifactUI* place = Find(offer.ArtifactName);
    if (!place) return;
    if (playerBuys) {  // A bought artefact is only counted when it has flown to its place.
        place->SetAmount(place->amount - 1);
        bonusIslandButton->GetNode().SetActive(false);
    }
    StartRoutine(
        FlyArtifact(offer.ArtifactName, playerBuys ? hatch : place->GetNode(), playerBuys ? place->GetNode() : hatch));
}

Routine UndergroundScript::FlyArtifact(std::string artifact, Node& from, Node& to) {
    Node& thing = flights->AddChild(artifact);
    thing.SetSize({130, 130});
    thing.Add<Image>([&](Image& image) {
        image.Picture = SpriteMapping::OfArtefacts().Find(artifact);
        image.BlocksTouch = false;
    });
    constexpr float FlightTime = 0.7f, Arc = 130;
    const Vec2 start = flights->FromPixels(from.GetPixelPosition()), end = flights->FromPixels(to.GetPixelPosition());
    for (float time = 0; time < FlightTime; time += GetClock().Delta) {
        const float share = Ease::InOut(time / FlightTime);
        thing.SetPosition(start + (end - start) * share + Vec2{0, Arc * 4 * share * (1 - share)});
        co_await NextFrame{};
    }
    thing.Destroy();
    Refresh();
    auto* place = to.Get<ArtifactUI>();
    if (!place) co_return;
    place->Land();
    PlaySound(*this, "level/artefact_picked");
    if (std::exchange(wasComplete, GetCollection().IsComplete()) || !wasComplete) co_return;
    completeGraphic->SetActive(true);
    PlaySound(*this, "games/win", {.Delay = 0.7f});  // after the artefact's own sound
}

void UndergroundScript::PlayBonusIsland() {
    CampaignManager::Instance()->GiftedBonusIsland = true;
    Events().Raise(Events().StartCampaignLevel);
}

}  // namespace Gushmere::Client
