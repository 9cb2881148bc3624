#pragma once
#include <filesystem>
#include <string>

namespace Pictures {

struct AlbumOptions {
    std::filesystem::path Folder;
    std::string Language, Size;  // empty: all there are
    std::string Only;            // pictures with this in their name
    bool HasReadableFont = false;
};
// All that tools/gallery has, as FOLDER/SIZE/LANGUAGE/NAME.png. Throws at the end if anything was logged that a player
// shouldn't meet, such as a missing text, or if one can't be read.
void MakeAlbum(const AlbumOptions& options);

}  // namespace Pictures
