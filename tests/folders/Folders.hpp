#pragma once
#include <string>

// The folder with the source code, for tests and tools. Only one source file contains its path, so that a compiler
// cache can reuse all other files in any folder.
extern const std::string SourceFolder;
extern const std::string BuiltFolder;  // the folder of the build's results: atlases, sounds, fonts
