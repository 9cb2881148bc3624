#pragma once
#include <string>

namespace Gushmere::Client {

// Converts paths in older data to resource paths. For other editions, like SceneReference.
struct AssetPath {
    static constexpr const char* RESOURCES_FOLDER_NAME = "/Resources/";
    static constexpr const char* ASSETS_FOLDER_NAME = "Assets/";

    // Converts "Assets/Resources/Cosmetics/Badge.asset" to "Cosmetics/Badge"; returns an empty text for files outside
    // this folder.
    static std::string ConvertToResourcesPath(const std::string& projectPath) {
        const std::string folder = RESOURCES_FOLDER_NAME;
        const size_t found = projectPath.find(folder);
        if (found == std::string::npos) return {};
        const std::string path = projectPath.substr(found + folder.size());
        return path.substr(0, path.rfind('.'));
    }
};

struct SceneReference {
    std::string name, path;
    int buildIndex = -1;
    bool IsInBuild() const { return buildIndex >= 0; }
};

}  // namespace Gushmere::Client
