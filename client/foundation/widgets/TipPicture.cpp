#include "client/foundation/widgets/TipPicture.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(TipPicture);

void TipPicture::Show(const Tip& tip) {
    postcard->GetNode().SetActive(!tip.IsReplay());
    postcard->Picture = tip.Postcard;
    stamp->SetActive(tip.Image != tip.Postcard);
    subject->Picture = tip.Image;
    clip->GetNode().SetActive(tip.IsReplay());
    clip->SetReplayData(tip.GetReplay());
}

}  // namespace Gushmere::Client
