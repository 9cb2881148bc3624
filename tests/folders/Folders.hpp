#pragma once
#include <string>

// Folders that tests and tools need. Only one source file contains the paths, so that a compiler cache can serve all
// others in any folder.
extern const std::string SourceFolder;
extern const std::string BuiltFolder;  // of the build's results: atlases, sounds, fonts
