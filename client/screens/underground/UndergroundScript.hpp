#pragma once
#include <string>
#include <vector>

#include "client/screens/TownScreen.hpp"
#include "client/screens/games/Purse.hpp"
#include "client/screens/underground/ArtifactCollection.hpp"
#include "client/screens/underground/ArtifactUI.hpp"
#include "client/screens/underground/OfferUI.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The shutter in front of the cabinet. It opens one shelf for each land that the player has reached.
class CabinetShutter : public Engine::Component {
public:
    // The shutter's heights, for one, two and three open shelves.
    GUSHMERE_MEMBERS((std::vector<float>, targetPositions, {236, 456, 676}),
                     (std::vector<float>, moveTimes, {0.7f, 1, 1.3f}))  // the duration of each movement, in seconds

    void ResetPos() { GetNode().SetPosition({}); }  // for other editions
    void StartMove(size_t index);  // opens the shutter to targetPositions[index], always starting from closed

private:
    Engine::Routine ShutterMove(size_t index);
};

// The cellar with the player's collection of artefacts and the traders who buy and sell them. A complete collection
// reveals a map.
class UndergroundScript : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Touchable>, wall), (Engine::Child<Engine::Button>, closeButton),
                     (Engine::Child<Engine::Button>, bonusIslandButton), (Engine::Child<Engine::Label>, infoText),
                     (Engine::Child<Engine::Node>, infoArea), (Engine::Child<Engine::Label>, areaText),
                     (Engine::Child<Engine::Label>, tenantName), (Engine::Child<Purse>, purse),
                     (Engine::Child<Engine::Label>, collectionCompletion),
                     (Engine::Child<Engine::Label>, speechBalloonText),
                     // One shelf for each land, in the order of the lands.
                     (std::vector<Engine::Handle<Engine::Node>>, shelves), (Engine::Child<Engine::Node>, stalls),
                     (Engine::Child<CabinetShutter>, cabinetShutter), (Engine::Child<Engine::Node>, completeGraphic),
                     (Engine::Child<Engine::Node>, flights),  // the layer for animations, above everything else
                     (std::string, artifactPrefab, "screens/underground/artifact"),
                     (std::string, offerPrefab, "screens/underground/offer"),
                     (Engine::Color, buyingOfferColor, {0.62f, 0.9f, 0.55f, 1}),
                     (Engine::Color, sellingOfferColor, {1, 0.78f, 0.42f, 1}))

    std::vector<Engine::Handle<ArtifactUI>> collection;
    std::vector<Engine::Handle<OfferUI>> offers;

    void MarketplaceAction(size_t index);  // accepts the offer with this index
    void UpdateToolTip(const std::string& artifactName);
    void PlayBonusIsland();

    void Created() override;
    void Start() override;

private:
    ArtifactCollection GetCollection() const { return {Data()}; }
    ArtifactUI* Find(const std::string& artifact) const;
    void SetupCabinet();
    void SetupMarket(std::vector<Campaign::ArtifactMarketOffer>& market);
    void Refresh();
    void RefreshCabinet();
    void SetMarketplaceOffers();
    Engine::Routine FlyArtifact(std::string artifact, Engine::Node& from, Engine::Node& to);

    std::vector<Campaign::ArtifactMarketOffer>* artifactMarketOffers = nullptr;  // owned by the campaign
    std::string selected;
    bool wasComplete = false;
};

}  // namespace Gushmere::Client
