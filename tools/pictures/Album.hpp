#pragma once
#include <filesystem>
#include <string>

namespace Pictures {

struct AlbumOptions {
    std::filesystem::path Folder;
    std::string Language, Size;  // if empty, pictures are saved in all languages or sizes
    std::string Only;            // selects the pictures whose names contain this text
    bool HasReadableFont = false;
};
// Saves all pictures of tools/gallery as FOLDER/SIZE/LANGUAGE/NAME.png. Throws at the end if an error was logged, such
// as a missing text, or if a text in a picture can't be read.
void MakeAlbum(const AlbumOptions& options);

}  // namespace Pictures
