#pragma once
#include <string>

#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// By which players know their campaigns again, wherever the save lies.
std::string NameCampaign(const std::string& saveName, const CampaignSave& save);  // "Vantrel"
std::string DescribePlay(const CampaignSave& save);  // "year 4, ¥12,345, 12% of the town, day 13 on its land, 1 rig"
std::string NameLand(const SingleGameSave& save);    // of a level outside campaigns
std::string DescribeMoment(DateTime moment);         // "28 Dec 14:05", by this device's clock
bool HasEnded(CampaignSave save);                    // won or lost
// Whether more was played of one than of the other; the later one where nobody could tell.
bool IsFurther(const CampaignSave& one, const CampaignSave& other);

}  // namespace Gushmere::Client
