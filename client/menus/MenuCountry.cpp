#include "client/menus/MenuCountry.hpp"

#include "client/app/CampaignOptions.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MenuCountry);

void MenuCountry::Created() {
    std::string land = GetLastPlayedCampaign();
    if (land == SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE) land = "country";
    left->Picture = GetApp().Resources.GetSprite("menu/" + land + "_left");
    right->Picture = GetApp().Resources.GetSprite("menu/" + land + "_right");
}

}  // namespace Gushmere::Client
