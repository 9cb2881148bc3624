#pragma once
#include <functional>

#include "client/town/street/MainStreet.hpp"
#include "tools/gallery/Stage.hpp"

namespace Gallery {

// Opens the town of a campaign that has reached this year.
Gushmere::Client::MainStreet& OpenTown(Stage& stage, const std::string& campaign = "gushmere", int occasion = 5,
                                       const std::function<void(Gushmere::Campaign::CampaignData&)>& change = {});

}  // namespace Gallery
