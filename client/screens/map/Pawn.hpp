#pragma once
#include <string>
#include <vector>

#include "client/screens/map/ProvinceMap.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"

namespace Gushmere::Client {

// A tenant's figure on a map. It waits at its place in the town or stands on an estate with its bid. The figure follows
// its place when the map is moved or zoomed.
class Pawn : public Engine::Component {
public:
    static constexpr float LERPDURATION = 0.5f, YOFFSET = 8;

    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Image>, base),
                     (Engine::Child<Engine::Node>, moneyRoot), (std::string, moneyPrefab, "screens/map/coin"),
                     (Engine::Child<Engine::Image>, offerRoot), (Engine::Child<Engine::Label>, offerText),
                     (Engine::Child<Engine::Image>, nameRoot), (Engine::Child<Engine::Label>, tenantName),
                     // The height of the tag with the bid, without and with a name.
                     (float, plainHeight, 42), (float, namedHeight, 70),
                     (Engine::Child<Engine::Node>, pointer))  // shown above a tenant who has to act

    void SetImage(const Campaign::TenantData& tenant);
    // Shows the user's name or, if it is empty, the tenant's.
    void SetName(const std::string& tenant, const std::string& user);
    void SetOffer(double amount);
    void HideLabels();
    void SetBidMoney(int coins);

    void StandOn(Engine::Node& next);                     // places the pawn without an animation
    Engine::Vec2 GetHome() const;                         // the place where the pawn stands or is going
    void SetSideOffset(float way) { wantedAside = way; }  // moves the pawn aside, to keep a distance from other pawns
    Engine::Vec2 GetGoal() const;                         // like GetHome, but with the side offset
    // Moves the pawn to another place on the map, and plays the given animation on arrival.
    void Move(ProvinceMap& map, Engine::Node& next, const std::string& gesture = {});
    void Play(std::string_view clip) { figure->GetPlayer().Play(clip); }

    void LateUpdate() override;

private:
    Engine::Routine MoveRoutine(Engine::Handle<ProvinceMap> map, Engine::Handle<Engine::Node> next,
                                std::string gesture);
    Engine::Vec2 GetPlace(const Engine::Node& on) const;

    Engine::Handle<Engine::Node> spot;
    bool isWalking = false;
    float aside = 0, wantedAside = 0;
    std::vector<Engine::Handle<Engine::Node>> moneyImages;  // from bottom to top
};

// Keeps the pawns on a map apart, and places their bids so that they cover neither a pawn nor one of the `taken` areas.
// Must be called in each frame. Areas are given in the coordinates of the pawns' parent.
void ArrangePawns(const std::vector<Engine::Handle<Pawn>>& pawns, const std::vector<Engine::Rect>& taken = {});

}  // namespace Gushmere::Client
