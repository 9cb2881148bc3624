#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/screens/map/ProvinceMap.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"

namespace Gushmere::Client {

// A tenant on a map: waits on his spot in the town or holds an estate, with what he bids for it. He stays where his
// spot goes, so the map may be zoomed below him.
class Pawn : public Engine::Component {
public:
    static constexpr float LERPDURATION = 0.5f, YOFFSET = 8;

    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Image>, base),
                     (Engine::Child<Engine::Node>, moneyRoot), (std::string, moneyPrefab, "screens/map/coin"),
                     (Engine::Child<Engine::Image>, offerRoot), (Engine::Child<Engine::Label>, offerText),
                     (Engine::Child<Engine::Image>, nameRoot), (Engine::Child<Engine::Label>, tenantName),
                     (float, plainHeight, 42), (float, namedHeight, 64),  // of the tag with his offer
                     (Engine::Child<Engine::Node>, pointer))              // above who is to do something

    void SetImage(const Campaign::TenantData& tenant);
    void SetName(const std::string& tenant, const std::string& user);  // the user's, if he has one
    void SetOffer(double amount);
    void HideLabels();
    void SetBidMoney(int coins);

    void StandOn(Engine::Node& next);                  // at once
    Engine::Vec2 GetHome() const;                      // of the spot where he stands, or goes
    void StandAside(float way) { wantedAside = way; }  // from there: to leave room for others
    // What he thinks of it is seen when he arrives: a clip.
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
    std::vector<Engine::Handle<Engine::Node>> moneyImages;  // the lowest first
};

}  // namespace Gushmere::Client
