#include <filesystem>
#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>
#include <vector>

#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"

TEST_CASE("players can read every refusal in their language") {
    std::set<std::string> keys;
    const std::regex refusal(R"re((?:Refusal\(|return |\? |: )"([a-z]+_[a-z_]+)")re");
    std::vector<std::filesystem::path> files{SourceFolder + "/core/multiplayer/UserNames.cpp"};
    for (const auto& file : std::filesystem::recursive_directory_iterator(SourceFolder + "/server")) {
        // Skips the folder "inside", because its messages don't reach players: the game has its own texts for them.
        const bool isRefused = file.path().parent_path().filename() != "inside";
        if (isRefused && file.path().extension() == ".cpp") files.push_back(file.path());
    }
    for (const auto& file : files) {
        std::ifstream source(file);
        const std::string text(std::istreambuf_iterator<char>(source), {});
        for (std::sregex_iterator key(text.begin(), text.end(), refusal), end; key != end; ++key)
            keys.insert((*key)[1]);
    }
    for (const char* known : {"already_in_use", "username_wrong_length"}) REQUIRE(keys.contains(known));
    for (const char* language : {"english", "chinese"}) {
        std::ifstream file(SourceFolder + "/data/texts/" + language + "/server.json");
        const auto texts = nlohmann::json::parse(file);
        for (const std::string& key : keys) CHECK_MESSAGE(texts.contains(key), language, " lacks ", key);
    }
}
