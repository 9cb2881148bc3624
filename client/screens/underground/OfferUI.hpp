#pragma once
#include "core/campaign/ArtifactMarket.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A hatch in the cellar's wall. Whoever trades there looks out of it as long as he has business.
class OfferUI : public Engine::Component {
public:
#define OFFER_UI_FIELDS(F)                                                           \
    F(Engine::Child<Engine::Node>, gameObject, {}) /* all that tells of the offer */ \
    F(Engine::Child<Engine::Image>, seller, {})                                      \
    F(Engine::Child<Engine::Image>, artifactIcon, {})                                \
    F(Engine::Child<Engine::Label>, sellerName, {})                                  \
    F(Engine::Child<Engine::Label>, artifactName, {})                                \
    F(Engine::Child<Engine::Label>, type, {})                                        \
    F(Engine::Child<Engine::Label>, cost, {})                                        \
    F(Engine::Child<Engine::Button>, trade, {})                                      \
    F(Engine::Child<Engine::Node>, closed, {}) /* what is written there instead */   \
    F(Engine::Child<Engine::Node>, blind, {})                                        \
    F(float, blindHeight, 160)                                                       \
    F(float, blindTime, 0.35f) /* seconds */
    GUSHMERE_FIELDS(OFFER_UI_FIELDS)
#undef OFFER_UI_FIELDS

    void Show(const Campaign::ArtifactMarketOffer& offer, const Engine::Color& typeColor, bool canPay);
    void Hide();  // business is done
    void OpenAfter(float seconds) { wait = seconds; }

    void Update() override;

private:
    bool isOpen = false;
    float wait = 0, raised = 0;  // how far the blind is up, 0 to 1
};

}  // namespace Gushmere::Client
