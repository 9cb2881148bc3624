#pragma once

namespace Gushmere::Client {

// The names of the scenes. Each scene is named like its layout.
struct SceneNames {
    static constexpr const char *LevelSceneName = "level", *TownSceneName = "town", *MenuSceneName = "main_menu",
                                *ExcerptSceneName = "report/excerpt", *StartupSceneName = "startup";
};

}  // namespace Gushmere::Client
