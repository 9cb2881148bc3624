#pragma once
#include <string>

namespace Gushmere::Client {

// The campaign whose rivals are shown. A new panel starts with the one that was selected last.
inline std::string ChosenCampaignName = "underground";
// Shows a list of all campaigns. Returns true if another one was selected.
bool ChooseCampaign(std::string& name);

}  // namespace Gushmere::Client
