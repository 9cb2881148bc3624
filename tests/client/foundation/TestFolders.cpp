#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <string>

#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"

namespace {

using FolderNames = std::set<std::string>;

// Reads the table of folders in client/README.md. Reports folders that use a folder listed below them, since such
// folders could form a cycle.
std::map<std::string, FolderNames> ReadTable() {
    std::ifstream readme(SourceFolder + "/client/README.md");
    std::string line;
    while (std::getline(readme, line) && line != "| folder | may use |") continue;
    std::getline(readme, line);
    std::map<std::string, FolderNames> table;
    FolderNames above, shared;
    const std::regex name("`(\\w+)`");
    while (std::getline(readme, line) && line.starts_with("|")) {
        std::sregex_iterator word(line.begin(), line.end(), name);
        const std::string folder = (*word)[1];
        FolderNames& allowed = table[folder];
        if (line.find("the six") != std::string::npos) allowed = shared;
        for (++word; word != std::sregex_iterator(); ++word) allowed.insert((*word)[1]);
        for (const std::string& used : allowed) CHECK_MESSAGE(above.contains(used), folder, " stands above ", used);
        above.insert(folder);
        if (above.size() <= 6) shared = above;
    }
    return table;
}

// Returns the sibling folders that each subfolder uses, such as "menus/people" for "menus/hub".
std::map<std::string, FolderNames> ReadNeighbours() {
    std::map<std::string, FolderNames> used;
    const std::filesystem::path client = SourceFolder + "/client";
    const std::regex include("#include \"client/(.*)/[^/]*\"");
    for (const auto& file : std::filesystem::recursive_directory_iterator(client)) {
        const auto folder = file.path().parent_path().lexically_relative(client);
        std::ifstream text(file.path());
        std::smatch match;
        for (std::string line; file.is_regular_file() && std::getline(text, line);) {
            if (!std::regex_match(line, match, include)) continue;
            const std::filesystem::path other = match[1].str();
            const auto [mine, theirs] = std::ranges::mismatch(folder, other);
            const bool areSiblings = mine != folder.begin() && mine != folder.end() && theirs != other.end();
            if (!areSiblings) continue;
            std::filesystem::path parent;
            for (auto part = folder.begin(); part != mine; ++part) parent /= *part;
            used[(parent / *mine).string()].insert((parent / *theirs).string());
        }
    }
    return used;
}

}  // namespace

TEST_CASE("The client's folders depend on each other only as its README allows") {
    const auto table = ReadTable();
    REQUIRE(table.size() > 6);
    const std::filesystem::path client = SourceFolder + "/client";
    const std::regex include("#include \"client/(\\w+)/.*");
    for (const auto& file : std::filesystem::recursive_directory_iterator(client)) {
        const auto path = file.path().lexically_relative(client);
        const std::string folder = *path.begin();
        const bool isCode = path.extension() == ".cpp" || path.extension() == ".hpp";
        if (!isCode || folder == path) continue;  // files directly in this folder may use every folder
        REQUIRE_MESSAGE(table.contains(folder), folder, " isn't in the table");
        std::ifstream text(file.path());
        std::smatch match;
        for (std::string line; std::getline(text, line);) {
            if (!std::regex_match(line, match, include) || match[1] == folder) continue;
            CHECK_MESSAGE(table.at(folder).contains(match[1]), path.string(), " may not use ", match[1].str());
        }
    }
}

TEST_CASE("Folders don't depend on each other in a circle") {
    auto used = ReadNeighbours();
    REQUIRE(used.size() > 10);
    // Repeatedly removes folders that don't depend on any remaining folder. Whatever is left forms a cycle.
    for (size_t before = 0; before != used.size();) {
        before = used.size();
        std::erase_if(used, [&](const auto& folder) {
            return std::ranges::none_of(folder.second, [&](const std::string& other) { return used.contains(other); });
        });
    }
    for (const auto& [folder, others] : used) FAIL_CHECK(folder, " is part of a circle, or uses one");
}

TEST_CASE("The engine's headers only include folders below their own") {
    std::ifstream readme(SourceFolder + "/engine/README.md");
    std::map<std::string, int> floors;  // the layer of each folder; the lowest layer has the highest number
    std::smatch match;
    for (std::string line; std::getline(readme, line);) {
        if (std::regex_search(line, match, std::regex("^\\| `(\\w+)/` \\|"))) floors.emplace(match[1], floors.size());
    }
    REQUIRE(floors.size() > 10);
    const std::filesystem::path engine = SourceFolder + "/engine";
    const std::regex include("#include \"engine/(\\w+)/.*");
    for (const auto& file : std::filesystem::recursive_directory_iterator(engine)) {
        const auto path = file.path().lexically_relative(engine);
        const std::string folder = *path.begin();
        if (path.extension() != ".hpp") continue;
        REQUIRE_MESSAGE(floors.contains(folder), folder, " isn't in the table");
        std::ifstream text(file.path());
        for (std::string line; std::getline(text, line);) {
            if (!std::regex_match(line, match, include) || match[1] == folder) continue;
            CHECK_MESSAGE(floors.at(folder) < floors[match[1]], path.string(), " may not use ", match[1].str());
        }
    }
}
