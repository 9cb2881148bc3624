#pragma once
#include <string>

#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// These functions describe campaigns and saves, so that players can recognise them.
std::string GetCampaignTitle(const std::string& saveName,
                             const CampaignSave& save);  // returns a name such as "Vantrel"
// Returns a text such as "year 4, ¥12'345, 12% of the town, day 13 on its land, 1 rig".
std::string DescribePlay(const CampaignSave& save);
std::string GetLandTitle(const SingleGameSave& save);  // returns the description of a level outside campaigns
std::string FormatSaveTime(DateTime moment);           // returns local time, such as "28 Dec 14:05"
// Returns whether the first save has more progress than the second one. If both have the same progress, returns whether
// the first one is newer.
bool HasMoreProgress(const CampaignSave& one, const CampaignSave& other);

}  // namespace Gushmere::Client
