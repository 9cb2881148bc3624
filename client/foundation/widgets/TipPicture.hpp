#pragma once
#include "client/foundation/content/Tip.hpp"
#include "client/foundation/widgets/ClipWindow.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Shows the picture of a tip: a clip, or a postcard whose stamp represents the subject. Use the template
// widgets/tip_picture.
class TipPicture : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, postcard), (Engine::Child<Engine::Node>, stamp),
                     (Engine::Child<Engine::Image>, subject), (Engine::Child<ClipWindow>, clip))

    void Show(const Tip& tip);
};

}  // namespace Gushmere::Client
