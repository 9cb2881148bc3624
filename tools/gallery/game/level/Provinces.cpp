/*
 * Saves a picture of a played level for each province that the stage wants, with "deepmode" added
 * to the list.
 */
#include "client/app/LevelOptions.hpp"
#include "tools/gallery/game/level/Played.hpp"

PICTURES(level) {
    std::vector<std::string> provinces = Gushmere::Client::GetProvinces();
    provinces.emplace_back("deepmode");
    for (const std::string& province : provinces) {
        if (!stage.IsWanted(province)) continue;
        Gallery::PlayLevel(stage, province);
        stage.Save(province);
    }
}
