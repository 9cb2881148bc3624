#include "client/screens/underground/OfferUI.hpp"

#include <algorithm>
#include <utility>

#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(OfferUI);

void OfferUI::Show(const Campaign::ArtifactMarketOffer& offer, const Color& typeColor, const char* refusal) {
    isOpen = true;
    gameObject->SetActive(true);
    gameObject->SetOpacity(raised);
    seller->ShowSprite("collection/" + offer.SellerName);
    artifactIcon->Picture = SpriteMapping::OfArtefacts().Find(offer.ArtifactName);
    sellerName->Text = Localization::GetString(offer.SellerName);
    artifactName->Text = Localization::GetString("artefact_name_" + offer.ArtifactName);
    const bool buys = offer.Type == Campaign::ArtifactOfferType::Buy;
    type->Text = Localization::GetString(buys ? "collection_trade_buying" : "collection_trade_selling");
    type->Tint = typeColor;
    // Selling has a button of another colour, so that nobody gives something away by mistake.
    trade->GetNode().Require<StateLook>().SetPictures(buys ? "ui/button_red" : "ui/button_teal");
    action->Text = Localization::GetString(buys ? "button_sell" : "tooltip_research");
    cost->Text = FormatPrice(offer.Price);
    ButtonTip::Refuse(*trade, refusal);
}

void OfferUI::Hide() {
    gameObject->SetActive(false);
    if (std::exchange(isOpen, false)) PlaySound(*this, "town/shutter_down");
}

void OfferUI::Update() {
    wait -= GetClock().Delta;
    const float target = isOpen && wait <= 0 ? 1 : 0;
    GetNode().SetOpacity(isOpen || raised > 0 ? 1 : 0);
    if (raised == target) return;
    if (raised == 0) PlaySound(*this, "town/shutter_up", {.Volume = 0.5f, .Pitch = 1.3f});
    const float step = GetClock().Delta / blindTime;
    raised = std::clamp(raised + (target > raised ? step : -step), 0.f, 1.f);
    gameObject->SetOpacity(raised);
    blind->SetPosition({0, blindHeight * Ease::InOut(raised)});
}

}  // namespace Gushmere::Client
