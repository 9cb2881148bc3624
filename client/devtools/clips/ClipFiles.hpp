#pragma once
#include <filesystem>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "client/foundation/content/RecordedLevel.hpp"
#include "core/level/LevelCommand.hpp"

// Clips on the disk, as their windows read them: recordings in data/content/tutorialReplays, their cuts in clips.json. Scripts
// of tools/clips play most of them; others are cut by hand from a played level.
namespace Gushmere::Client::ClipFiles {

using Json = nlohmann::ordered_json;

Json DescribeCommands(const std::vector<LevelCommand>& commands);

// A played level as RecordedLevel reads it: named rules, and what differs from them.
Json DescribeLevel(const Gushmere::ReplayData& played, int price);

std::filesystem::path GetRecordingFile(const std::filesystem::path& content, const std::string& name);
bool IsCutByHand(const std::filesystem::path& content, const std::string& name);

std::vector<TutorialReplayData> ReadCuts(const std::filesystem::path& content);
void WriteCuts(const std::filesystem::path& content, const std::vector<TutorialReplayData>& cuts);
void WriteRecording(const std::filesystem::path& content, const std::string& name, const Json& recording);
RecordedLevel ReadRecording(const std::filesystem::path& content, const std::string& name);
// Both, in place of those of the same name.
void Write(const std::filesystem::path& content, const TutorialReplayData& cut, const Json& recording);

}  // namespace Gushmere::Client::ClipFiles
