#pragma once
#include <string>

namespace Gushmere::Client {

// The campaign whose rivals are looked at. A panel that opens takes up what was chosen last.
inline std::string ChosenCampaignName = "underground";
// A list of all campaigns, as wide as its longest name. True when another one was chosen.
bool ChooseCampaign(std::string& name);

}  // namespace Gushmere::Client
