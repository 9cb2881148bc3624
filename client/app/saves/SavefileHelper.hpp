#pragma once
#include <filesystem>
#include <optional>

#include "client/app/saves/LevelProgressData.hpp"

// Where each save lies.
namespace Gushmere::Client::SavefileHelper {

std::filesystem::path GetUserDirectory();
std::filesystem::path GetFileSingleGameSavePath(SingleGameSaveType type);

bool SaveSingleGameSave(SingleGameSave save);  // dates it; false if it couldn't be written
// None, too, if another version's rules would play it differently, or a later version wrote it.
std::optional<SingleGameSave> LoadSingleGameSave(SingleGameSaveType type);
void DeleteSingleGameSave(SingleGameSaveType type);

}  // namespace Gushmere::Client::SavefileHelper
