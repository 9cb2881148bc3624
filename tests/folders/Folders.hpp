#pragma once
#include <string>

// Folders that tests and tools need. Only one source file contains their paths, so that a compiler cache can reuse all
// other files in any folder.
extern const std::string SourceFolder;
extern const std::string BuiltFolder;  // the folder of the build's results: atlases, sounds, fonts
