#pragma once
#include "client/foundation/widgets/ClipWindow.hpp"
#include "client/town/offers/BuildingOffers.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

struct InventionMap;

// The slide screen of a shop. It rolls down over the keeper's sheet, shows an upgrade with a clip or a picture, and has
// its own button for buying.
class DiaDoek : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, content),  // its height rolls between 0 and openHeight
                     (Engine::Child<Engine::Label>, upgradeTitle), (Engine::Child<Engine::Label>, description),
                     (Engine::Child<Engine::Label>, cost), (Engine::Child<Engine::Button>, buyButton),
                     (Engine::Child<Engine::Label>, buyText), (Engine::Child<Engine::Image>, invention),
                     (Engine::Child<ClipWindow>, showMeWindow), (Engine::Child<Engine::Image>, tutorialImage),
                     (float, openHeight, 544), (float, openTime, 0.35f))

    void Update() override;

    // Shows the upgrade of a ticket. Returns false if there is neither a clip nor a picture that explains it.
    bool LoadUpgrade(const TicketInfo& ticket, const InventionMap& map);
    void Open();
    void Close();
    void Hide();  // closes the screen at once

private:
    bool isOpen = false;  // also true while the screen rolls down
};

}  // namespace Gushmere::Client
