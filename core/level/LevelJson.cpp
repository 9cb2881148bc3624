/*
 * Expands the JSON record macro once for each level type named here, two vectors of records among
 * them, so that these expansions stay together in one source file.
 */
#include "core/level/LevelCommand.hpp"
#include "core/level/LevelStats.hpp"
#include "core/records/JsonFields.hpp"

GUSHMERE_JSON_RECORD(Gushmere::LevelConfig)
GUSHMERE_JSON_RECORD(Gushmere::LevelGenConfig)
GUSHMERE_JSON_RECORD(Gushmere::DeepModeLevelGenConfig)
GUSHMERE_JSON_RECORD(Gushmere::LevelGenInput)
GUSHMERE_JSON_RECORD(Gushmere::DeepModeLevelGenInput)
GUSHMERE_JSON_RECORD(Gushmere::TenantLevelInput)
GUSHMERE_JSON_RECORD(Gushmere::ReplayData)
GUSHMERE_JSON_RECORD(std::vector<Gushmere::LevelCommand>)
GUSHMERE_JSON_RECORD(std::vector<Gushmere::TestData>)
GUSHMERE_JSON_RECORD(Gushmere::LevelStats)
