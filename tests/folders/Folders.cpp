/*
 * Turns two build macros into strings during static initialisation, before main runs.
 */
#include "tests/folders/Folders.hpp"

const std::string SourceFolder = GUSHMERE_SOURCE_DIR;
const std::string BuiltFolder = GUSHMERE_BUILT_DIR;
