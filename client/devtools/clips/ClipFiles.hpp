#pragma once
#include <filesystem>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "client/foundation/content/RecordedLevel.hpp"
#include "core/level/LevelCommand.hpp"

// Reads and writes the files of clips: recordings in data/content/tutorialReplays, and their settings in clips.json.
// Most clips are created by the scripts in tools/clips; others are cut by hand from a played level.
namespace Gushmere::Client::ClipFiles {

using Json = nlohmann::ordered_json;

Json DescribeCommands(const std::vector<LevelCommand>& commands);

// Describes a played level in the format of RecordedLevel: the name of the rules, and the differences from them.
Json DescribeLevel(const Gushmere::ReplayData& played, int price);

std::filesystem::path GetRecordingFile(const std::filesystem::path& content, const std::string& name);
bool IsCutByHand(const std::filesystem::path& content, const std::string& name);

std::vector<TutorialReplayData> ReadCuts(const std::filesystem::path& content);
void WriteCuts(const std::filesystem::path& content, const std::vector<TutorialReplayData>& cuts);
void WriteRecording(const std::filesystem::path& content, const std::string& name, const Json& recording);
RecordedLevel ReadRecording(const std::filesystem::path& content, const std::string& name);
// Writes a clip's settings and its recording. Replaces a clip with the same name.
void Write(const std::filesystem::path& content, const TutorialReplayData& cut, const Json& recording);

}  // namespace Gushmere::Client::ClipFiles
