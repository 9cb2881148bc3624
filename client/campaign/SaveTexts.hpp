#pragma once
#include <string>

#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// Describes campaigns so that players can recognise them.
std::string NameCampaign(const std::string& saveName, const CampaignSave& save);  // for example "Vantrel"
// For example "year 4, ¥12,345, 12% of the town, day 13 on its land, 1 rig".
std::string DescribePlay(const CampaignSave& save);
std::string NameLand(const SingleGameSave& save);  // for levels outside campaigns
std::string FormatSaveTime(DateTime moment);       // for example "28 Dec 14:05", by this device's clock
bool HasEnded(CampaignSave save);                  // whether it was won or lost
// Returns whether the first save has more progress than the second one or, if that is unclear, is newer.
bool HasMoreProgress(const CampaignSave& one, const CampaignSave& other);

}  // namespace Gushmere::Client
