#pragma once
#include "core/level/LevelStats.hpp"

namespace Gushmere::Client {

// The picture of the open campaign's last land, for the bank's report. It has a file of its own, because it is much
// larger than the save, which is written often and copied to the server.

// Stores the picture of this year.
void KeepLandPicture(const LevelStats& year);
// Adds the stored picture to a year that was loaded without it. Does nothing if the picture belongs to another year.
void RestoreLandPicture(LevelStats& year);

}  // namespace Gushmere::Client
