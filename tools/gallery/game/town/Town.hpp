#pragma once
#include <functional>

#include "client/town/street/MainStreet.hpp"
#include "tools/gallery/Stage.hpp"

namespace Gallery {

// The town of a campaign that has come to this occasion.
Gushmere::Client::MainStreet& OpenTown(Stage& stage, const std::string& campaign = "gushmere", int occasion = 5,
                                       const std::function<void(Gushmere::Campaign::CampaignData&)>& change = {});

}  // namespace Gallery
