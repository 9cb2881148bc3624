#pragma once
#include <string>

#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// By which players know their campaigns again, wherever the save lies.
std::string NameCampaign(const std::string& saveName, const CampaignSave& save);  // "Vantrel"
std::string DescribePlay(const CampaignSave& save);                               // "year 4, ¥12,345, 12 shares"
std::string NameLand(const SingleGameSave& save);                                 // of a level outside campaigns

}  // namespace Gushmere::Client
