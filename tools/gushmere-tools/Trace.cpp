/*
 * Plays recordings again with the current code and stores the outcome, gzip-compressed, as the new
 * expected results. The first character of the text decides between two formats: campaigns are
 * replaced in their own file, while recordings of levels get a trace file beside them.
 */
#include <filesystem>
#include <fstream>
#include <iostream>
#include <nlohmann/json.hpp>

#include "base/Binary.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "core/level/LevelTrace.hpp"
#include "core/records/Json.hpp"
#include "tools/gushmere-tools/Tool.hpp"

namespace Gushmere::Tools {
namespace {

void WritePacked(const std::string& path, const std::string& text) {
    const Base::Bytes packed = Base::GzipCompress({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(packed.data()), static_cast<std::streamsize>(packed.size()));
    // The stream buffers its output, so a failed write may only show when it is flushed.
    if (!file.flush()) throw std::runtime_error("Can't write " + path);
    std::cout << "Written: " << path << '\n';
}

// Plays all campaigns of a file again. Their rules are in the folder "rules" beside it.
std::string PlayCampaigns(const std::string& text, const std::filesystem::path& rules) {
    // The ordered variant keeps the campaigns in the file's order, where plain json would sort the
    // keys.
    auto campaigns = nlohmann::ordered_json::parse(text);
    for (const auto& campaign : campaigns.items()) {
        const auto readRules = [&](const std::string& path) {
            // For example, "Configs/a/b" is read from "a/b.json" in the rules folder.
            return ReadFile((rules / std::filesystem::path(path).lexically_relative("Configs")).string() + ".json");
        };
        campaign.value() = Gushmere::Campaign::RecordedCampaign(campaign.key(), readRules).Play();
    }
    return campaigns.dump();
}

}  // namespace

int Trace(Words words) {
    const Arguments arguments(words, {});
    if (arguments.Count() != 1) throw UsageError("A file of recordings is needed");
    const std::string& path = arguments[0];
    const std::string text = ReadFile(path);
    if (text.starts_with('{')) {
        WritePacked(path, PlayCampaigns(text, std::filesystem::path(path).parent_path() / "rules"));
    } else {
        // Cuts the name at its last ".json": both "runs.json" and "runs.json.gz" lead to
        // "runs.trace.gz". A name without ".json" is kept whole.
        WritePacked(path.substr(0, path.rfind(".json")) + ".trace.gz",
                    TraceRecordings(FromJson<std::vector<TestData>>(text)));
    }
    return 0;
}

}  // namespace Gushmere::Tools
