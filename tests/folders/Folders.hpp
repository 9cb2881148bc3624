#pragma once
#include <string>

// Where tests and tools find what isn't theirs. Known to one source file alone, so that a compiler cache serves all
// others wherever the project lies.
extern const std::string SourceFolder;
extern const std::string BuiltFolder;  // of the whole build's results: atlases, sounds, fonts
