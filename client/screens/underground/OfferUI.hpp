#pragma once
#include "core/campaign/ArtifactMarket.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A hatch in the wall behind which a trader waits with an offer.
class OfferUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, gameObject),  // the parent of all nodes that describe the offer
                     (Engine::Child<Engine::Image>, seller), (Engine::Child<Engine::Image>, artifactIcon),
                     (Engine::Child<Engine::Label>, sellerName), (Engine::Child<Engine::Label>, artifactName),
                     (Engine::Child<Engine::Label>, type), (Engine::Child<Engine::Label>, cost),
                     (Engine::Child<Engine::Button>, trade), (Engine::Child<Engine::Label>, action),
                     (Engine::Child<Engine::Node>, blind), (float, blindHeight, 160),
                     (float, blindTime, 0.35f))  // in seconds

    // refusal: the text key of the reason why the player can't accept the offer, or null
    void Show(const Campaign::ArtifactMarketOffer& offer, const Engine::Color& typeColor, const char* refusal);
    void Hide();  // closes the hatch after the trade, and then hides it
    void OpenAfter(float seconds) { wait = seconds; }

    void Update() override;

private:
    bool isOpen = false;
    float wait = 0, raised = 0;  // raised: how far the blind is open, from 0 to 1
};

}  // namespace Gushmere::Client
