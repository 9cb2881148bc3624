#pragma once
#include <filesystem>
#include <string>

namespace Pictures {

struct AlbumOptions {
    std::filesystem::path Folder;
    std::string Language, Size;  // empty: all there are
    std::string Only;            // pictures with this in their name
};
// Pictures of every province, object, menu, person, popup and report page, as FOLDER/SIZE/LANGUAGE/NAME.png. What there
// is comes from the game's own lists and layouts, so a new menu or tab is in it by itself. Throws at the end if
// anything was logged that a player shouldn't meet, such as a missing text.
void MakeAlbum(const AlbumOptions& options);

}  // namespace Pictures
