#include "client/app/CampaignOptions.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

// The landscape behind the start screen and the menu, which shows the campaign that was played last.
class MenuCountry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, left), (Engine::Child<Engine::Image>, right),
                     // Above the pictures, in windows that are taller. The haze hides their edge.
                     (Engine::Child<Engine::Image>, sky), (Engine::Child<Engine::Image>, haze))

    void Created() override {
        std::string land = GetLastPlayedCampaign().SaveName;
        if (land == SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE) land = "country";
        left->ShowSprite("menu/" + land + "_left");
        right->ShowSprite("menu/" + land + "_right");
        sky->Tint = haze->Tint = GetApp().Resources.GetColor("sky_" + land);
    }
};
ENGINE_COMPONENT(MenuCountry);

}  // namespace Gushmere::Client
